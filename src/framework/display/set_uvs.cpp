#include "framework/display/set_uvs.h"

#include "engine/core/field_types.h"
#include "engine/render/mesh_renderer.h"

namespace framework
{

using engine::Vector3;

SCENE_FIELDS(SetQuadUvs, Uvs)
SCENE_FIELDS(SetCubeUvs, AllSameAsFront, UvsFront, UvsBack, UvsLeft, UvsRight, UvsTop, UvsBottom)

void SetQuadUvs::SetUVs(Rect uvs)
{
    Uvs = uvs;
    auto* renderer = Get<MeshRenderer>();
    if (!renderer || renderer->MaterialCount() == 0) return;
    Material& material = renderer->OwnMaterial();
    material.textureOffset = {uvs.x, 1 - uvs.y - uvs.height}; // models count from the top
    material.textureScale = uvs.Size();
}

void SetCubeUvs::OnCreate()
{
    if (AllSameAsFront) UvsBack = UvsLeft = UvsRight = UvsTop = UvsBottom = UvsFront;
    auto* renderer = Get<MeshRenderer>();
    if (!renderer || !renderer->model) return;
    own = std::make_unique<Model>();
    own->parts = renderer->model->parts;
    own->materials = renderer->model->materials;
    renderer->model = own.get();
    SetUVs();
}

void SetCubeUvs::SetUVs()
{
    if (!own) return;
    struct Side
    {
        Vector3 normal, up; // up in its picture
        const Rect& uvs;
    };
    const Side sides[] = {{Forward, Up, UvsFront}, {-Forward, Up, UvsBack}, {-Right, Up, UvsLeft},
                          {Right, Up, UvsRight},   {Up, -Forward, UvsTop},  {-Up, Forward, UvsBottom}};
    for (ModelPart& part : own->parts)
        for (Mesh& mesh : part.meshes)
            for (Vertex& vertex : mesh.vertices)
            {
                const Side& side = *std::ranges::max_element(
                    sides, {}, [&](const Side& s) { return glm::dot(s.normal, vertex.normal); });
                const bool isRight = glm::dot(vertex.position, glm::cross(side.normal, side.up)) > 0;
                const bool isLower = glm::dot(vertex.position, side.up) < 0;
                vertex.uv = {side.uvs.x + (isRight ? side.uvs.width : 0),
                             1 - side.uvs.y + (isLower ? side.uvs.height : 0)}; // models count from the top
            }
    own->Changed();
}

}

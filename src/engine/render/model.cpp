/*
 * Keeps a model's derived data in step with its parts, builds a box in code and reads model files.
 * Whoever fills the parts calls Changed afterwards, which gives a new version and drops the old
 * shapes; ShapeOf then builds each shape when it is first asked for. An exception while reading
 * becomes a logged error and a box, so the caller gets a model then too.
 */
#include "engine/render/model.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/render/glb_reader.h"
#include "engine/render/kept_forms.h"
#include "engine/render/model_shape.h"

#include <fstream>

namespace engine
{

SCENE_FIELDS(Model)

Model::Model() = default;
Model::~Model() { ++allChanges; }

int Model::Find(std::string_view part) const
{
    auto found = std::ranges::find(parts, part, &ModelPart::name);
    return found == parts.end() ? -1 : static_cast<int>(found - parts.begin());
}

void Model::Changed()
{
    static std::atomic<unsigned> last = 0;
    version = ++last;
    // Without shapes there is nothing that others could have kept from it, so a model that was
    // just filled does not count.
    if (!shapes.empty()) ++allChanges;
    // Ends each reference that ShapeOf has given out.
    shapes.clear();
    bounds = ShapeOf("").bounds;
}

const ModelShape& Model::ShapeOf(const std::string& part) const
{
    // The map holds pointers, so a reference stays good while other shapes are added. An unknown
    // name gets an entry as well, with an empty shape.
    auto& shape = shapes[part];
    if (!shape) shape = std::make_unique<ModelShape>(*this, part);
    return *shape;
}

// The whole of a single thing, or each of the things that share a file; and what moves by itself, such as doors and wheels.
std::vector<const ModelShape*> Model::MostlyShown() const
{
    std::vector<const ModelShape*> shapes;
    auto isOnTop = [](const ModelPart& part) { return part.parent < 0; };
    // A Car with a Door below it and a Handle below the Door gives two shapes, the whole and the
    // Door; the Handle is in both.
    const bool isSingle = std::ranges::count_if(parts, isOnTop) == 1;
    for (const ModelPart& part : parts)
        if (isOnTop(part))
            shapes.push_back(&ShapeOf(isSingle ? "" : part.name));
        else if (isOnTop(parts[part.parent]))
            shapes.push_back(&ShapeOf(part.name));
    return shapes;
}

std::unique_ptr<Model> Model::Box(Vector3 size, Color color)
{
    auto model = std::make_unique<Model>();
    auto material = std::make_unique<Material>();
    material->color = color;
    model->materials.push_back(model->Keep(std::move(material)));
    Mesh mesh;
    for (int side = 0; side < 6; ++side)
    {
        Vector3 normal(0), u(0), v(0);
        // Sides 0 and 1 face -x and +x, 2 and 3 the y axis, 4 and 5 the z axis. For side 3 the
        // normal is +y, u is +z and v, their cross product, is +x.
        normal[side / 2] = side % 2 ? 1.0f : -1.0f;
        u[(side / 2 + 1) % 3] = 1;
        v = glm::cross(normal, u);
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (Vector2 corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)})
            mesh.vertices.push_back(
                {(normal + u * corner.x + v * corner.y) * size / 2.0f, normal, corner / 2.0f + 0.5f, {}});
        for (uint32_t i : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + i);
    }
    model->parts.emplace_back().meshes.push_back(std::move(mesh));
    model->Changed();
    return model;
}

Model* Model::Placeholder()
{
    static const auto box = [] {
        auto model = Box(Vector3(1), {});
        model->materials[0]->texture = Texture::Placeholder();
        return model;
    }();
    return box.get();
}

std::unique_ptr<Model> Model::Read(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    const std::string bytes(std::istreambuf_iterator<char>(stream), {});
    try
    {
        auto model = std::make_unique<Model>();
        GlbReader(bytes, *model);
        model->Changed();
        // Comes after Changed, which would drop the shapes and their simpler forms with them.
        if (areDrawn) PrepareLevelsOfDetail(bytes, model->MostlyShown());
        return model;
    }
    catch (const std::exception& error)
    {
        log::Error("{} is broken, a box stands in for it: {}", file.string(), error.what());
        auto box = Box(Vector3(1), {});
        box->materials[0]->texture = Texture::Placeholder();
        return box;
    }
}

}

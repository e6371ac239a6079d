// A glTF model (.glb): meshes with materials, in a tree of named parts. Turned into the game's left-handed axes on the way
// in; the front of a model looks along +z in both.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/math.h"
#include "engine/render/texture.h"

#include <string>
#include <vector>

namespace engine
{

struct Vertex
{
    Vector3 position, normal;
    Vector2 uv;
    Color color;
};

// How a surface looks. Shared by all that show it; MeshRenderer::OwnMaterial makes a copy for one.
class Material : public DataAsset
{
    SCENE_CLASS(Material)

public:
    enum class Blend { Opaque, Cutout, Transparent };

    std::string name;
    Color color;
    Ref<Texture> texture;
    float roughness = 0.8f, metal = 0;
    Color glow{0, 0, 0, 1}; // light of its own
    bool glowsAtNightOnly = false; // windows, lamps; materials that a model calls "Night..."
    Blend blend = Blend::Opaque;
    bool doubleSided = false;
};

struct Mesh
{
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    int material = 0;
};

struct ModelPart
{
    std::string name;
    int parent = -1;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1};
    std::vector<Mesh> meshes;
};

class Model final : public Asset
{
    SCENE_CLASS(Model)

public:
    std::vector<ModelPart> parts; // a parent before its children
    std::vector<Ref<Material>> materials;
    Bounds bounds;

    const ModelPart* Find(std::string_view part) const;

    static constexpr std::string_view Endings[] = {".glb"};
    static std::unique_ptr<Model> Read(const std::filesystem::path& file);
};

}

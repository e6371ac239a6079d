// A glTF model (.glb): meshes with materials, in a tree of named parts. Turned into the game's left-handed
// axes on the way in; the front of a model looks along +z in both.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/math.h"
#include "engine/render/material.h"

#include <atomic>
#include <map>
#include <memory>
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

struct ModelShape;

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

    Matrix4 Place() const { return PlaceOf(position, rotation, scale); } // in its parent
};

class Model final : public Asset
{
    SCENE_CLASS(Model)

public:
    Model();
    ~Model() override;

    std::vector<ModelPart> parts; // a parent before its children
    std::vector<Ref<Material>> materials;
    Bounds bounds;

    // -1 where there is none of that name.
    int Find(std::string_view part) const;
    // After a change to meshes or parts; also sets the bounds.
    void Changed();
    unsigned Version() const { return version; } // no two models share one
    // Grows when a model that has been shown changes or goes.
    static unsigned AllChanges() { return allChanges; }

    // Materials and textures that live as long as the model.
    template <class T>
    Ref<T> Keep(std::unique_ptr<T> asset);

    static constexpr std::string_view Endings[] = {".glb"};
    // A broken file is logged and gives a box like the placeholder.
    static std::unique_ptr<Model> Read(const std::filesystem::path& file);
    static std::unique_ptr<Model> Box(Vector3 size, Color color);
    static Model* Placeholder();

    // Whether pictures are drawn: then simpler forms for far views are made as a model is read, which workers do ahead.
    static inline std::atomic<bool> areDrawn = false;

    // A part and what stands below it, around the part's own origin. An empty name means the whole model.
    const ModelShape& ShapeOf(const std::string& part) const;

private:
    std::vector<const ModelShape*> MostlyShown() const;

    static inline std::atomic<unsigned> allChanges = 0; // models are also read by workers
    unsigned version = 0;
    mutable std::map<std::string, std::unique_ptr<ModelShape>> shapes;
    std::vector<std::unique_ptr<Asset>> kept;
};

template <class T>
Ref<T> Model::Keep(std::unique_ptr<T> asset)
{
    Ref<T> reference(asset.get());
    kept.push_back(std::move(asset));
    return reference;
}

}

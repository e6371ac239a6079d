// What a renderer shows of a model: one part with what stands below it, joined into one mesh for each
// material.
#pragma once

#include "engine/render/model.h"

namespace engine
{

struct CardMesh;

struct ModelShape
{
    ModelShape() = default;
    ModelShape(const Model& model, const std::string& part);

    // The same for a distance from which forms smaller than this, in metres, can't be made out. Its sections are
    // as many; some may be empty.
    const ModelShape& Without(float size) const;

    // The indices that one material covers.
    struct Section
    {
        int material; // its position in the model's list
        uint32_t firstIndex, indexCount;
    };
    std::vector<Section> sections; // in the order of the model's materials
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    Bounds bounds;

    // The renderer's copy on the graphics card.
    mutable std::shared_ptr<CardMesh> onCard;

private:
    std::unique_ptr<ModelShape> Plainer(float size) const;

    mutable std::vector<std::unique_ptr<ModelShape>> plainer; // made when first asked for
};

}

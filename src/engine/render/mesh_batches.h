// The meshes of one view, with instancing: renderers that look alike are drawn together.
#pragma once

#include "engine/render/culling_list.h"
#include "engine/render/gl/program.h"
#include "engine/render/joined_draws.h"
#include "engine/render/model_shape.h"
#include "engine/render/surface_programs.h"

#include <span>
#include <vector>

namespace engine
{

class MeshBatches
{
public:
    // `turned`: for a view whose left is right.
    void Clear(bool turned = false);
    // With forms down to this size, in metres.
    void Add(const CullingBox& box, const CullingEntry& entry, float distance, float detail = 0);
    // Once, after the last one was added. `night`: how far the lamps shine; `awake`: in so many of the rooms.
    void Send(float night = 0, float awake = 1);

    // Only how far the surfaces are. Transparent ones are left out; where one-sided surfaces may hide their
    // back is for the caller to say. What is all farther away may be left out too.
    void DrawDepth(const gl::Program& solid, const gl::Program& cutout, bool backsToo,
                   float farthest = std::numeric_limits<float>::infinity());
    // `needs`: what all surfaces need.
    void DrawOpaque(SurfacePrograms& programs, int needs);

    // One transparent surface; these are drawn in the order of their distance.
    struct Transparent
    {
        float distance;
        int batch, section, copy;
        int order = 0; // higher ones lie on top, whatever their distance
    };
    void ListTransparent(std::vector<Transparent>& list) const;
    // `fadedNeeds`: and those that are else solid.
    void DrawTransparent(SurfacePrograms& programs, int needs, int fadedNeeds, std::span<const Transparent> surfaces);

private:
    static constexpr size_t None = -1;
    struct Batch
    {
        const ModelShape* shape;
        bool mirrored, isPlain;
        std::vector<const Material*> materials; // for each section
        struct Shown
        {
            const CullingEntry* entry;
            float distance;
        };
        std::vector<Shown> shown;
        float nearest;
        uint32_t firstCopy, copies;
        size_t next; // of the same shape, with another look
    };
    // What an object has for itself on the GPU.
    struct Copy
    {
        CullingEntry::Place place;
        float firstLook; // of its materials, which follow each other in `looks`
    };

    Batch& Find(const CullingEntry& entry, const ModelShape& shape);
    static JoinedDraws::State StateOf(const Batch& batch, const Material& material);
    static JoinedDraws::Part PartOf(const Batch& batch, uint32_t firstIndex, uint32_t count);
    void DrawJoined(SurfacePrograms& programs, int needs);
    void BindCopies(size_t first) const;
    void BindLooks() const;

    std::vector<Batch> batches; // the first `used` of them; the rest keeps its memory for the next frame
    size_t used = 0;
    bool turned = false;
    std::vector<int> order; // from near to far
    JoinedDraws draws;
    std::vector<Copy> sent; // kept for its memory
    gl::Buffer copies, looks;
    gl::TextureName lookTexture;
};

}

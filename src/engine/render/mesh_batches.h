// The meshes of one view, with instancing: renderers that look alike are drawn together.
#pragma once

#include "engine/render/culling_list.h"
#include "engine/render/gl/program.h"
#include "engine/render/model_shape.h"
#include "engine/render/surface_programs.h"

#include <unordered_map>
#include <vector>

namespace engine
{

class MeshBatches
{
public:
    void Clear();
    // With forms down to this size, in metres.
    void Add(const CullingEntry& entry, float distance, float detail = 0);
    // Once, after the last one was added.
    void Send();

    // Only how far the surfaces are. Transparent ones are left out; where one-sided surfaces may hide their
    // back is for the caller to say. What is all farther away may be left out too.
    void DrawDepth(const gl::Program& solid, const gl::Program& cutout, bool backsToo,
                   float farthest = std::numeric_limits<float>::infinity()) const;
    // `needs`: what all surfaces need.
    void DrawOpaque(SurfacePrograms& programs, int needs, float night) const;

    // One transparent surface; these are drawn one by one, in the order of their distance.
    struct Transparent
    {
        float distance;
        int batch, section, copy;
        int order = 0; // higher ones lie on top, whatever their distance
    };
    void ListTransparent(std::vector<Transparent>& list) const;
    void DrawTransparent(SurfacePrograms& programs, int needs, const Transparent& surface, float night) const;

private:
    struct Batch
    {
        const ModelShape* shape;
        bool mirrored, isPlain;
        std::vector<const Material*> materials; // for each section
        std::vector<CullingEntry::Place> places;
        struct Depth
        {
            float distance;
            int order;
        };
        std::vector<Depth> depths; // of each place
        float nearest;
        size_t firstPlace;
    };

    Batch& Find(const CullingEntry& entry, const ModelShape& shape);
    void Bind(const Batch& batch, size_t copy = 0) const;
    static void SetLook(const gl::Program& program, const Material& material, float night);

    std::vector<Batch> batches; // the first `used` of them; the rest keeps its memory for the next frame
    size_t used = 0;
    std::unordered_multimap<const ModelShape*, size_t> byShape;
    std::vector<int> order; // from near to far
    gl::Buffer places;
};

}

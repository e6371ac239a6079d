// One compact list of everything that can be seen, for frustum culling. The visible notices, all cameras and all shadow maps
// search it instead of asking every renderer.
#pragma once

#include "engine/core/math.h"

#include <array>
#include <vector>

namespace engine
{

class MeshRenderer;
struct ModelShape;

struct CullingEntry
{
    Bounds bounds;
    float size = 0; // half its diagonal, metres; 0: nothing to see
    int layer = 0;
    bool castsShadow = false;
    bool visible = false, seen = false; // to the notices: in the view of any camera, and so far in this frame
    MeshRenderer* renderer = nullptr;   // none: it has gone
    const ModelShape* shape = nullptr;
    unsigned version = 0, moves = 0; // of the model and of the object, when the rest was taken from them

    // For what draws them.
    using Place = std::array<Vector4, 3>; // the rows of the object's matrix
    Place place;
    bool mirrored = false;
    bool isPlain = true; // shows the materials of its model
    int order = 0;
};

class CullingList
{
public:
    static void Add(MeshRenderer& renderer);
    static void Remove(const MeshRenderer& renderer);
    // Takes up what has moved or changed.
    static void Update();

    static std::vector<CullingEntry>& All() { return entries; }
    // Calls f for the entries whose bounds and size `meets` accepts, in the order in which they began to run. What it
    // accepts for a part it must accept for the whole.
    template <class Meets, class F>
    static void Find(Meets&& meets, F&& f)
    {
        for (size_t i = 0; i < groups.size(); ++i)
        {
            if (!meets(groups[i].bounds, groups[i].size)) continue;
            const size_t end = std::min((i + 1) * GroupSize, entries.size());
            for (size_t k = i * GroupSize; k < end; ++k)
                if (entries[k].size > 0 && meets(entries[k].bounds, entries[k].size)) f(entries[k]);
        }
    }

private:
    // Neighbours in the list mostly stand side by side: a scene's author puts them there together.
    static constexpr size_t GroupSize = 32;
    struct Group
    {
        Bounds bounds;
        float size = 0; // of its largest
    };
    static bool UpdateEntry(CullingEntry& entry);
    static Group Around(size_t first);

    static inline std::vector<CullingEntry> entries;
    static inline std::vector<Group> groups;
    static inline size_t gone = 0;
};

}

// One compact list of everything that can be seen, for frustum culling. The visible notices, all cameras and all shadow maps
// search it instead of asking every renderer.
#pragma once

#include "engine/render/frustum.h"

#include <array>
#include <vector>

namespace engine
{

class MeshRenderer;
struct ModelShape;

// What every search reads. Kept apart from the rest, so that a whole city's stay in the processor's cache.
struct CullingBox
{
    Bounds bounds;
    float size = 0; // half its diagonal, metres, more for one with more detail; 0: nothing to see
    int layer = 0;
};

struct CullingEntry
{
    using Place = std::array<Vector4, 3>; // the rows of the object's matrix

    const ModelShape* shape = nullptr;
    MeshRenderer* renderer = nullptr; // none: it has gone
    int order = 0;
    float detail = 1;
    bool mirrored = false;
    bool isPlain = true; // shows the materials of its model
    bool castsShadow = false;
    enum class Stale : uint8_t { No, Moved, Changed } stale = Stale::No; // to be refreshed

    // Read later than the rest, in one line of the processor's cache.
    alignas(64) Place place;
    const std::vector<Place>* copies = nullptr; // in place of that one
};

class CullingList
{
public:
    static void Add(MeshRenderer& renderer);
    static void Remove(const MeshRenderer& renderer);
    // It has changed: the next update takes that up.
    static void MarkDirty(const MeshRenderer& renderer) { MarkStale(renderer, CullingEntry::Stale::Changed); }
    static void Update();
    static unsigned Changes() { return changes; } // counts those that can be seen

    // Calls f for the entries in the frustum whose bounds and size `matters` accepts, in the order in which they began to
    // run. What it accepts for a part it must accept for the whole.
    template <class Matters, class F>
    static void Find(const Frustum& frustum, Matters&& matters, F&& f)
    {
        for (size_t i = 0; i < groups.size(); ++i)
        {
            if (!frustum.Meets(groups[i].bounds) || !matters(groups[i].bounds, groups[i].size)) continue;
            const Frustum within = frustum.Within(groups[i].bounds);
            const size_t end = std::min((i + 1) * GroupSize, entries.size());
            for (size_t k = i * GroupSize; k < end; ++k)
                if (boxes[k].size > 0 && within.Meets(boxes[k].bounds) && matters(boxes[k].bounds, boxes[k].size))
                    f(boxes[k], entries[k]);
        }
    }

    // As of the last update.
    static const CullingBox& BoxOf(const MeshRenderer& renderer);

private:
    // Neighbours in the list mostly stand side by side: a scene's author puts them there together.
    static constexpr size_t GroupSize = 32;
    struct Group
    {
        Bounds bounds;
        float size = 0; // of its largest
        bool isStale = true;
    };
    static void MarkStale(const MeshRenderer& renderer, CullingEntry::Stale stale);
    static void MarkMoved();
    static void Refresh(size_t i);
    static void TakeLook(CullingEntry& entry);
    static void CloseUp();
    static Group Around(size_t first);

    static inline std::vector<CullingBox> boxes; // of each entry
    static inline std::vector<CullingEntry> entries;
    static inline std::vector<Group> groups;
    static inline std::vector<size_t> stale; // entries to be refreshed
    static inline size_t gone = 0;
    static inline unsigned modelChanges = 0; // that are taken up
    static inline unsigned changes = 0;
};

}

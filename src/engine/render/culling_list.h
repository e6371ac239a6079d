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
    bool castsShadow = false;
    bool isDirty = false;             // to be refreshed
    MeshRenderer* renderer = nullptr; // none: it has gone
    const ModelShape* shape = nullptr;

    // For what draws them.
    using Place = std::array<Vector4, 3>; // the rows of the object's matrix
    Place place;
    const std::vector<Place>* copies = nullptr; // in place of that one
    bool mirrored = false;
    int order = 0;
};

class CullingList
{
public:
    static void Add(MeshRenderer& renderer);
    static void Remove(const MeshRenderer& renderer);
    // It has moved or changed: the next update takes that up.
    static void MarkDirty(const MeshRenderer& renderer);
    static void Update();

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

    // Whether an entry is in the view of any camera: kept here for the visible notices.
    struct Sight
    {
        bool before = false, now = false;
    };
    static Sight& SightOf(const CullingEntry& entry) { return sights[&entry - entries.data()]; }
    // Calls f for the renderers that have come into view or left it since the last call.
    template <class F>
    static void TakeNews(F&& f)
    {
        for (size_t i = 0; i < sights.size(); ++i)
        {
            const bool isSeen = std::exchange(sights[i].now, false);
            if (std::exchange(sights[i].before, isSeen) != isSeen && entries[i].renderer)
                f(*entries[i].renderer, isSeen);
        }
    }

private:
    // Neighbours in the list mostly stand side by side: a scene's author puts them there together.
    static constexpr size_t GroupSize = 32;
    struct Group
    {
        Bounds bounds;
        float size = 0; // of its largest
        bool isStale = true;
    };
    static void MarkMoved();
    static void Refresh(CullingEntry& entry);
    static void CloseUp();
    static Group Around(size_t first);

    static inline std::vector<CullingEntry> entries;
    static inline std::vector<Sight> sights; // of each entry
    static inline std::vector<Group> groups;
    static inline std::vector<size_t> dirty; // entries to be refreshed
    static inline size_t gone = 0;
    static inline unsigned modelChanges = 0; // that are taken up
};

}

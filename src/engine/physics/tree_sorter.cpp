#include "engine/physics/tree_sorter.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>
#include <vector>

namespace engine::physics
{

namespace
{

using Nodes = std::span<btDbvtNode*>;

// Some boxes, and the one around them.
struct Heap
{
    int count = 0;
    btDbvtVolume box;

    void Add(const Heap& other)
    {
        if (other.count == 0) return;
        if (count == 0)
            box = other.box;
        else
            Merge(box, other.box, box);
        count += other.count;
    }
    // How likely a ray meets the box, times what it then has to look at.
    btScalar Cost() const
    {
        if (count == 0) return 0;
        const btVector3 size = box.Extents();
        return (size.x() * size.y() + size.y() * size.z() + size.z() * size.x()) * count;
    }
};

// Slices across one side of the space that the middles of all boxes take up.
struct Slices
{
    static constexpr int Count = 16;
    int side;
    btScalar low, size;

    int Of(const btDbvtNode* node) const
    {
        return std::clamp(static_cast<int>((node->volume.Center()[side] - low) / size), 0, Count - 1);
    }
};

struct Cut
{
    Slices slices;
    int at; // the first slice behind it
    btScalar cost;
};

Cut CheapestCut(Nodes nodes, const Slices& slices)
{
    std::array<Heap, Slices::Count> heaps;
    for (const btDbvtNode* node : nodes) heaps[slices.Of(node)].Add({1, node->volume});
    std::array<btScalar, Slices::Count> costBehind;
    Heap before, behind;
    for (int i = Slices::Count - 1; i > 0; --i)
    {
        behind.Add(heaps[i]);
        costBehind[i] = behind.Cost();
    }
    Cut best{slices, 0, BT_LARGE_FLOAT};
    for (int i = 1; i < Slices::Count; ++i) // the first and the last slice are never empty
    {
        before.Add(heaps[i - 1]);
        if (const btScalar cost = before.Cost() + costBehind[i]; cost < best.cost) best.at = i, best.cost = cost;
    }
    return best;
}

// Puts those of one half first, and tells how many they are; any half of them where all lie on one spot.
size_t Split(Nodes nodes)
{
    constexpr btScalar Spot = 0.01f; // metres
    btVector3 low = nodes[0]->volume.Center(), high = low;
    for (const btDbvtNode* node : nodes)
    {
        low.setMin(node->volume.Center());
        high.setMax(node->volume.Center());
    }
    std::optional<Cut> best;
    for (int side = 0; side < 3; ++side)
    {
        if (high[side] - low[side] < Spot) continue;
        const Cut cut = CheapestCut(nodes, {side, low[side], (high[side] - low[side]) / Slices::Count});
        if (!best || cut.cost < best->cost) best = cut;
    }
    size_t first = 0;
    if (best)
    {
        auto isBefore = [&](const btDbvtNode* node) { return best->slices.Of(node) < best->at; };
        first = nodes.size() - std::ranges::partition(nodes, isBefore).size();
    }
    return first == 0 || first == nodes.size() ? nodes.size() / 2 : first; // a place that is no number splits nothing
}

// The tree's own nodes are used again, since Bullet frees them.
struct Builder
{
    std::vector<btDbvtNode*> leaves, branches;

    void Take(btDbvtNode* node)
    {
        if (node->isleaf()) return leaves.push_back(node);
        branches.push_back(node);
        for (btDbvtNode* child : node->childs) Take(child);
    }

    btDbvtNode* Build(Nodes nodes)
    {
        if (nodes.size() == 1) return nodes[0];
        btDbvtNode* branch = branches.back();
        branches.pop_back();
        const size_t first = Split(nodes);
        branch->childs[0] = Build(nodes.first(first));
        branch->childs[1] = Build(nodes.subspan(first));
        Merge(branch->childs[0]->volume, branch->childs[1]->volume, branch->volume);
        for (btDbvtNode* child : branch->childs) child->parent = branch;
        return branch;
    }
};

}

void Sort(btDbvt& tree)
{
    if (!tree.m_root) return;
    Builder builder;
    builder.Take(tree.m_root);
    std::ranges::sort(builder.branches, std::greater()); // neighbours in the tree are neighbours in memory
    tree.m_root = builder.Build(builder.leaves);
    tree.m_root->parent = nullptr;
}

}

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

// With a copy of its box: the tree's own nodes lie all over the memory, and each is looked at a dozen times.
struct Leaf
{
    btDbvtVolume box;
    btDbvtNode* node;
};
using Leaves = std::span<Leaf>;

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

    int Of(const Leaf& leaf) const
    {
        return std::clamp(static_cast<int>((leaf.box.Center()[side] - low) / size), 0, Count - 1);
    }
};

struct Cut
{
    Slices slices;
    int at; // the first slice behind it
    btScalar cost;
};

Cut CheapestCut(Leaves leaves, const Slices& slices)
{
    std::array<Heap, Slices::Count> heaps;
    for (const Leaf& leaf : leaves) heaps[slices.Of(leaf)].Add({1, leaf.box});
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
size_t Split(Leaves leaves)
{
    constexpr btScalar Spot = 0.01f; // metres
    btVector3 low = leaves[0].box.Center(), high = low;
    for (const Leaf& leaf : leaves)
    {
        low.setMin(leaf.box.Center());
        high.setMax(leaf.box.Center());
    }
    std::optional<Cut> best;
    for (int side = 0; side < 3; ++side)
    {
        if (high[side] - low[side] < Spot) continue;
        const Cut cut = CheapestCut(leaves, {side, low[side], (high[side] - low[side]) / Slices::Count});
        if (!best || cut.cost < best->cost) best = cut;
    }
    size_t first = 0;
    if (best)
    {
        auto isBefore = [&](const Leaf& leaf) { return best->slices.Of(leaf) < best->at; };
        first = leaves.size() - std::ranges::partition(leaves, isBefore).size();
    }
    return first == 0 || first == leaves.size() ? leaves.size() / 2 : first; // a place that is no number splits nothing
}

// The tree's own nodes are used again, since Bullet frees them.
struct Builder
{
    std::vector<Leaf> leaves;
    std::vector<btDbvtNode*> branches;

    void Take(btDbvtNode* node)
    {
        if (node->isleaf()) return leaves.push_back({node->volume, node});
        branches.push_back(node);
        for (btDbvtNode* child : node->childs) Take(child);
    }

    btDbvtNode* Build(Leaves some)
    {
        if (some.size() == 1) return some[0].node;
        btDbvtNode* branch = branches.back();
        branches.pop_back();
        const size_t first = Split(some);
        branch->childs[0] = Build(some.first(first));
        branch->childs[1] = Build(some.subspan(first));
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

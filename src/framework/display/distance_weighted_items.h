// Draws one of several items by chance, with odds that depend on a distance.
//
//     DistanceWeightedItems<Object*> obstacles;
//     obstacles.AddItem(cone, {{0, 3}, {100, 1}});     // 3 parts near the start, 1 from 100 on
//     obstacles.AddItem(truck, {{100, 2}});            // none near the start
//     obstacles.GetItemForDistance(150);
#pragma once

#include "engine/core/component.h"
#include "engine/core/random.h"

#include <fmt/format.h>

#include <map>
#include <set>
#include <string>
#include <vector>

namespace framework
{

struct DistanceWeightValue
{
    int Distance = 0, Weight = 0;
};

// The weights of an item that stands in a scene.
class DistanceWeight : public Component
{
    COMPONENT(DistanceWeight)

public:
    std::vector<DistanceWeightValue> Weights;
};

template <class T>
class DistanceWeightedItems
{
public:
    // An item weighs nothing at a distance that only others name. False for an item without weights.
    bool AddItem(T item, const std::vector<DistanceWeightValue>& weights)
    {
        if (weights.empty()) return false;
        auto& added = items.emplace_back(std::move(item), std::map<int, int>()).second;
        for (const DistanceWeightValue& value : weights)
        {
            added.emplace(value.Distance, value.Weight);
            distances.insert(value.Distance);
        }
        return true;
    }

    int ItemCount() const { return static_cast<int>(items.size()); }

    // By the weights at the last named distance that is not beyond this one. There must be an item.
    const T& GetItemForDistance(int distance) const
    {
        auto beyond = distances.upper_bound(distance);
        const int at = beyond == distances.begin() ? *beyond : *std::prev(beyond);
        int left = random::Int(0, GetDistanceTotalWeight(at));
        for (auto& [item, weights] : items)
            if (const int weight = WeightAt(weights, at); weight != 0 && (left -= weight) <= 0) return item;
        return items.front().first;
    }

    // -1 for a distance that no item names.
    int GetDistanceTotalWeight(int distance) const
    {
        if (!distances.contains(distance)) return -1;
        int total = 0;
        for (auto& [item, weights] : items) total += WeightAt(weights, distance);
        return total;
    }
    const std::set<int>& GetDistances() const { return distances; }

    // For the log, a line for each distance: "Distance: 100, Total: 3, Values:1, 2, "
    std::string ToString() const
    {
        std::string text;
        for (int distance : distances)
        {
            text += fmt::format("Distance: {}, Total: {}, Values:", distance, GetDistanceTotalWeight(distance));
            for (auto& [item, weights] : items) text += fmt::format("{}, ", WeightAt(weights, distance));
            text += '\n';
        }
        return text;
    }

private:
    static int WeightAt(const std::map<int, int>& weights, int distance)
    {
        auto found = weights.find(distance);
        return found == weights.end() ? 0 : found->second;
    }

    std::vector<std::pair<T, std::map<int, int>>> items; // with their weights by distance
    std::set<int> distances;
};

}

#include "guidance/way_in.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

#include <algorithm>

SCENE_FIELDS(WayIn, aisle, width)
SCENE_NEEDS(WayIn, aisle)

city::Curve WayIn::Aisle() const
{
    std::vector<Vector3> points;
    for (const Vector3& point : aisle) points.push_back(Owner().ToWorld(point));
    return city::Curve(std::move(points));
}

Vector3 WayIn::Gate() const { return Owner().ToWorld(aisle[0]); }

bool WayIn::Holds(Vector3 place) const
{
    constexpr float Inside = 3; // metres from the kerb, where cars park along the road
    const auto nearest = Aisle().NearestTo(place);
    return nearest.distance > Inside && nearest.apart < width / 2;
}

void WayIn::Lead(city::Curve& line, Vector3 goal) const
{
    constexpr float Before = 7, Behind = 3; // metres of the bow into the aisle
    const city::Curve way = Aisle();
    const float leaves = std::max(line.Length() - Before, 0.0f);
    std::vector<Vector3> points = line.Part(0, leaves).Points();
    const city::Curve bow = city::Bow(line.At(leaves), line.WayAt(leaves), way.At(Behind), way.WayAt(Behind)),
                      rest = way.Part(Behind, std::max(way.NearestTo(goal).distance, Behind + 1));
    for (const city::Curve* part : {&bow, &rest})
        points.insert(points.end(), part->Points().begin(), part->Points().end());
    line = city::Curve(std::move(points));
}

const WayIn* WayIn::To(Vector3 place)
{
    const auto found = std::ranges::find_if(all, [&](const auto& one) { return one && one->Holds(place); });
    return found == all.end() ? nullptr : &**found;
}

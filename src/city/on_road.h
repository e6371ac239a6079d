// Puts its object where the road is: in the middle of the lane that lies next to it and leads its way. So levels need no exact
// numbers, and stay right when a street moves a little; on hills they need no height. Where no road is within reach, the object
// stays.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

#include <vector>

namespace city
{
class RoadGraph;
struct LanePlace;
}

class OnRoad : public engine::Component
{
    COMPONENT(OnRoad)

public:
    bool isBay = false;       // it stands in a place to park instead, whose way in is along its right axis
    bool isRightmost = false; // it stands in the right one of all lanes that lead there
    bool isAtLine = false;    // it stands where cars stop before the next junction, if that is near
    // Children that lie as far ahead or behind as the road leads there, bends and all. On straight ones they stay.
    std::vector<engine::Ref<engine::Object>> along;
    // Those that reach from fence to fence of a street with a lane each way: on avenues they become as wide as these are.
    std::vector<engine::Ref<engine::Object>> across;
    // Those that stand at the kerb of such a street: on avenues they move out to it.
    std::vector<engine::Ref<engine::Object>> atKerb;
    // Those that reach from there to the middle, along their x axis, such as the arm of a barrier: there they are longer.
    std::vector<engine::Ref<engine::Object>> toMiddle;

    void TakeNextBay(); // too, for something longer than a car: its object stands in the middle of both then

private:
    void OnCreate() override;
    void StandInBay(const city::RoadGraph& roads);
    void PutAlong(const city::RoadGraph& roads, const city::LanePlace& place);
    void Widen(const city::RoadGraph& roads, int lane);
    static void PutAtKerb(engine::Object& thing, float left, float right);
};

// Puts its object where the road is: in the middle of the lane that lies next to it and leads its way. So levels need no exact
// numbers, and stay right when a street moves a little. Where no road is within reach, the object stays.
#pragma once

#include "engine/core/component.h"

class OnRoad : public engine::Component
{
    COMPONENT(OnRoad)

public:
    bool isBay = false; // it stands in a place to park instead, whose way in is along its right axis

private:
    void OnCreate() override;
};

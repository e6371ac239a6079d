// Takes away the cars that are parked around it.
#pragma once

#include "engine/core/component.h"

class RoomOnRoad : public engine::Component
{
    COMPONENT(RoomOnRoad)

public:
    float radius = 7; // metres, to their middles

private:
    void OnCreate() override;
};

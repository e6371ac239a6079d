// Puts its object where one comes out of the next junction, from the lane that its parent stands in or one beside it. Without a city
// it stays.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"

class BehindJunction : public engine::Component
{
    COMPONENT(BehindJunction)

public:
    city::Turn turn = city::Turn::Straight; // at the junction

private:
    void OnCreate() override;
};

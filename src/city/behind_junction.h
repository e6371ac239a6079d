// Puts its object where one comes out of the next junction, from the lane that its parent stands in or one beside it. Without a city
// it stays.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"
#include "engine/core/ref.h"

class BehindJunction : public engine::Component
{
    COMPONENT(BehindJunction)

public:
    city::Turn turn = city::Turn::Straight; // at the junction
    engine::Ref<engine::Object> beside;     // which is shown in the other lane, where an avenue begins there

private:
    void OnCreate() override;
};

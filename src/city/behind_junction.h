// Puts its object where one comes out of the next junction, straight on from the lane that its parent stands in. Without a city it
// stays.
#pragma once

#include "engine/core/component.h"

class BehindJunction : public engine::Component
{
    COMPONENT(BehindJunction)

private:
    void OnCreate() override;
};

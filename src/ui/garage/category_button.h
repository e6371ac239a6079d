// A shelf of the garage: an element of its carousel, in the order in which the player walks past them.
#pragma once

#include "core/state/modes.h"
#include "engine/core/component.h"

class CategoryButton : public Component
{
    COMPONENT(CategoryButton)

public:
    VehicleCategory CarCategory = VehicleCategory::Economy;
};

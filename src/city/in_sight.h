// On a sign that a level puts up: takes away the trees that hide it from the drivers who come towards it.
#pragma once

#include "engine/core/component.h"

class InSight : public engine::Component
{
    COMPONENT(InSight)
    void OnCreate() override;
};

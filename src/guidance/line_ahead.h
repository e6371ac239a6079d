// Lets the line on its object begin before the player's car, which drives along it.
#pragma once

#include "city/curve.h"
#include "engine/core/component.h"

class LineAhead : public Component
{
    COMPONENT(LineAhead)

private:
    void OnStart() override;
    void OnFrame() override;

    city::Curve whole; // in the object's own space, as its points are
};

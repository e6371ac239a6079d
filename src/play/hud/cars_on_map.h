// Shows the others on the road on the minimap, beside whose MapView it stands.
#pragma once

#include "engine/core/component.h"

class CarsOnMap : public Component
{
    COMPONENT(CarsOnMap)

private:
    void OnLateFrame() override;

    float wait = 0; // seconds
};

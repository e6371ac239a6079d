// Writes the roads of the loaded city to "Roads.json" in the data folder, for the scripts in tools/:
//
//     ./play --headless --scene RoadList --data /tmp/roads
#pragma once

#include "engine/core/component.h"

class RoadList : public engine::Component
{
    COMPONENT(RoadList)

private:
    void OnStart() override;
};

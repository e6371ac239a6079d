// Small parts of maps.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"
#include "guidance/minimap/map_view.h"

// Lies on the screen of the player's dashboard, beside the dials, and shows the way ahead.
class DashboardMap : public Component
{
    COMPONENT(DashboardMap)

public:
    Ref<MapView> map;

private:
    void OnFrame() override;
};

// Stays upright, whatever its parent does.
class YouAreHereRotation : public Component
{
    COMPONENT(YouAreHereRotation)

private:
    void OnCreate() override;
    void OnLateFrame() override;

    Quaternion rotation{1, 0, 0, 0};
};

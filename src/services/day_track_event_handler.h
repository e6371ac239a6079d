#pragma once

#include "engine/core/component.h"

// Counts the days on which the game was started.
class DayTrackEventHandler : public Component
{
    COMPONENT(DayTrackEventHandler)
    void OnStart() override;
};

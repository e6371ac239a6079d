// Shows one of several objects by the distance of another, such as a plainer house from far away.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

#include <vector>

namespace framework
{

struct LevelOfDetailEntry
{
    Ref<Object> Target;
    float CutOffDistance = 0; // metres up to which it is shown
};

class LevelOfDetail : public Component
{
    COMPONENT(LevelOfDetail)

public:
    std::vector<LevelOfDetailEntry> LevelOfDetailEntries; // the first that is near enough is shown
    Ref<Object> DistanceFrom;
    bool DisableOutOfBounds = false; // beyond the last; else what was shown stays
    float CheckInterval = 1;         // seconds

private:
    void OnEnable() override;
    Routine Check();
};

}

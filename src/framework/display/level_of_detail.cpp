#include "framework/display/level_of_detail.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(LevelOfDetailEntry, Target, CutOffDistance)
SCENE_FIELDS(LevelOfDetail, LevelOfDetailEntries, DistanceFrom, DisableOutOfBounds, CheckInterval)
SCENE_NEEDS(LevelOfDetail, DistanceFrom)

void LevelOfDetail::OnEnable()
{
    StopRoutines();
    StartRoutine(Check());
}

Routine LevelOfDetail::Check()
{
    for (; DistanceFrom; co_await Seconds(CheckInterval))
    {
        const float distance = glm::distance(DistanceFrom->Position(), Owner().Position());
        auto shown = std::ranges::find_if(LevelOfDetailEntries,
                                          [&](const LevelOfDetailEntry& e) { return e.CutOffDistance > distance; });
        if (shown == LevelOfDetailEntries.end() && !DisableOutOfBounds) continue;
        for (auto entry = LevelOfDetailEntries.begin(); entry != LevelOfDetailEntries.end(); ++entry)
            if (entry->Target) entry->Target->SetActive(entry == shown);
    }
}

}

#include "rules/goals/missed_goal.h"

#include "engine/core/field_types.h"
#include "guidance/dynamic_arrow_controller.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(MissedGoal)

void MissedGoal::OnCreate() { DynamicArrowController::PathFound.Add(this, &MissedGoal::Tell); }

void MissedGoal::Tell()
{
    constexpr float Missed = 60; // metres; a change of lanes is a little longer
    constexpr float PutBack = 8; // seconds, after a mistake
    const auto level = LevelController::Instance();
    if (DynamicArrowController::Detour < Missed || judge::HasErred(PutBack) || !level ||
        level->currentParkingspot.Get() != &Owner())
        return;
    judge::Instruct(judge::Mood::Happy, Notice::Of(LocalisableText::CreateLocalised("Rules.Missed")));
}

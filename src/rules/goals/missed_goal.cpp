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
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (DynamicArrowController::Detour < Missed || judge::HasErred(PutBack) || !roads || !level ||
        level->currentParkingspot.Get() != &Owner())
        return;
    const int street = roads->lanes[roads->NearestLane(Owner().Position(), Owner().Forward()).lane].street;
    if (street == city::None) return;
    const auto text = LocalisableText::CreateLocalised("Rules.Missed");
    judge::Instruct(judge::Mood::Happy, {text.FormatValue({roads->streets[street]})});
}

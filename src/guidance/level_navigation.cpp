#include "guidance/level_navigation.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/way_in.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/parking_goal.h"
#include "vehicle/driving/vehicle_control.h"

#include <algorithm>

SCENE_FIELDS(LevelNavigation, Destination)
SCENE_OPERATIONS(LevelNavigation, StartNavigation, StopNavigation, LeadToGoals)

void LevelNavigation::OnCreate()
{
    Newest::OnCreate();
    InGameCharacterSettings::gotIn.Add(this, &LevelNavigation::StartNavigation);
}

void LevelNavigation::OnStart()
{
    if (drive::IsFree()) return;
    if (city::RoadGraph::Current()) scenes::Add("MiniMapScene");
    StartRoutine(KeepGuiding());
}

Object* LevelNavigation::Goal() const
{
    const auto level = LevelController::Instance();
    return Destination ? Destination.Get() : level ? level->currentParkingspot.Get() : nullptr;
}

// So that the driver sees in time where he has to turn behind a flag.
const Object* LevelNavigation::GoalAfter(const Object& goal) const
{
    const auto* place = goal.Get<ParkingGoal>();
    if (!place || !place->IsDrivenThrough()) return nullptr;
    const std::vector<const Object*> ahead = LevelController::Instance()->GoalsAhead();
    const auto next = std::ranges::find(ahead, &goal);
    return next == ahead.end() || next + 1 == ahead.end() ? nullptr : next[1];
}

// The next goal, a drive without passengers, a way that was given up near its end: whatever has changed, a moment later the
// driver is led again.
Routine LevelNavigation::KeepGuiding()
{
    for (; !hasEnded; co_await Seconds(0.5f))
    {
        const auto level = LevelController::Instance();
        const bool isDriving =
            level && level->currentGameState == AllGameStates::INGAME && level->myCar && level->myCar->activeControl;
        const auto& guide = DynamicArrowManager::instance;
        if (isDriving && IsParking())
            StopNavigation();
        else if (isDriving && (guidedTo != Goal() || !guide || !guide->IsGuiding()))
            StartNavigation();
    }
}

// To back into a place a car drives past it first, which is no reason to be led round the block. Nor is turning in a car park, or
// a car's length too far.
bool LevelNavigation::IsParking() const
{
    constexpr float Near = 20; // metres
    const Object* goal = Goal();
    const auto* place = goal ? goal->Get<ParkingGoal>() : nullptr;
    const Object& car = LevelController::Instance()->myCar->Owner();
    if (const WayIn* park = goal ? WayIn::To(goal->Position()) : nullptr) return park->Holds(car.Position());
    return place &&
           (place->IsRightBehind(car) || (place->IsTight() && glm::distance(car.Position(), goal->Position()) < Near));
}

void LevelNavigation::StartNavigation()
{
    const auto level = LevelController::Instance();
    Object* goal = Goal();
    if (!goal || !level || !level->myCar) return;
    DynamicArrowManager::Lead(level->myCar->Owner(), *goal, false, GoalAfter(*goal));
    guidedTo = goal;
}

void LevelNavigation::StopNavigation() { DynamicArrowManager::Stop(); }

void LevelNavigation::EndNavigation()
{
    hasEnded = true;
    StopNavigation();
}

void LevelNavigation::OnDestroy()
{
    StopNavigation();
    Newest::OnDestroy();
}

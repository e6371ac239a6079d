#include "play/hud/how_to_reverse.h"

#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/group.h"
#include "vehicle/controls/way_back.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/parking_goal.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(HowToReverse)

// Stands still with the place to park behind it.
static bool ShallBackUp(const LevelController& level)
{
    const auto* goal = level.currentParkingspot ? level.currentParkingspot->Get<ParkingGoal>() : nullptr;
    const Object& car = level.myCar->Owner();
    return goal && level.myCar->speed < 1 && goal->MayBackUp(car) && car.ToLocal(goal->Owner().Position()).z < 0;
}

void HowToReverse::OnFrame()
{
    constexpr float Waits = 1.5f; // seconds
    using KRVGameConstants::ReverseHintsLeft;
    const auto level = LevelController::Instance();
    const VehicleControl* car = level ? level->myCar.Get() : nullptr;
    constexpr int Learnt = 4; // of them, by having done it: twice is enough
    const bool reverses = car && car->speed > 1 && car->currentGear == 0 && !car->NeutralGear;
    if (!std::exchange(wasReversing, reverses) && reverses) ReverseHintsLeft = std::max(ReverseHintsLeft - Learnt, 0);
    const bool wasShown = held > Waits;
    hasSetOff |= car && car->speed > 1;
    const bool isNeeded = car && IsWayBackShown(car->Owner()); // else nobody has to look for the goal
    held = isNeeded && (car->IsHeldByBrake() || (hasSetOff && ShallBackUp(*level))) ? held + time::Delta() : 0;
    if (wasShown && held == 0 && ReverseHintsLeft > 0) ReverseHintsLeft = ReverseHintsLeft - 1;
    Get<engine::Group>()->SetShown(held > Waits);
}

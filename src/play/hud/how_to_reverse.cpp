#include "play/hud/how_to_reverse.h"

#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/group.h"
#include "framework/localisation/localise_components.h"
#include "play/hud/ui_manager.h"
#include "vehicle/controls/way_back.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(HowToReverse)

static bool IsToldByInstructor()
{
    const auto hud = UIManager::Instance();
    const Notice* told = hud ? hud->Told() : nullptr;
    return told && told->tellsWayBack;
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
    hasSetOff |= car && car->speed > 1; // else nobody has to look for the goal
    const bool stands = car && car->speed < 1 && (hasSetOff || car->IsHeldByBrake());
    held = stands && IsWayBackShown(*car) && !IsToldByInstructor() ? held + time::Delta() : 0;
    if (wasShown && held == 0 && ReverseHintsLeft > 0) ReverseHintsLeft = ReverseHintsLeft - 1;
    if (!wasShown && held > Waits) Write(car->manualGearDrive ? "Rules.BackUp.Gear" : "Rules.Reverse");
    Get<engine::Group>()->SetShown(held > Waits);
}

void HowToReverse::Write(const char* how)
{
    auto* text = Owner().GetInChildren<LocaliseText>();
    text->Key = how;
    text->Localise();
}

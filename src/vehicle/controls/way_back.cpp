#include "vehicle/controls/way_back.h"

#include "core/state/settings.h"
#include "vehicle/controls/fading_controls.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/parking_goal.h"
#include "vehicle/driving/vehicle_control.h"

static bool HasGoalBehind(const Object& car)
{
    const auto level = LevelController::Instance();
    const Object* place = level ? level->currentParkingspot.Get() : nullptr;
    const auto* goal = place ? place->Get<ParkingGoal>() : nullptr;
    return goal && goal->MayBackUp(car) && car.ToLocal(place->Position()).z < 0;
}

// A foot on the brake may leave it before he has read anything there.
Notice WithWayBack(const LocalisableText& text)
{
    const auto level = LevelController::Instance();
    const VehicleControl* car = level ? level->myCar.Get() : nullptr;
    if (car && HasGoalBehind(car->Owner()) && IsWayBackShown(*car)) return Notice::Of(text);
    const char* how = KRVGameConstants::IsManualTransmission ? "Rules.BackUp.Gear"
                      : FadingControls::usesKeys             ? "Rules.BackUp.Key"
                                                             : "Rules.BackUp.Pedal";
    const auto press = LocalisableText::CreateLocalised(how);
    Notice notice{
        text.FormatValue() + " " + press.FormatValue(), text.GetValue("English") + " " + press.GetValue("English"), {}};
    notice.tellsWayBack = true;
    return notice;
}

bool IsWayBackShown(const VehicleControl& car)
{
    constexpr float Steep = 0.04f; // its sine
    return KRVGameConstants::ReverseHintsLeft > 0 && std::abs(car.Owner().Forward().y) <= Steep &&
           (car.IsHeldByBrake() || HasGoalBehind(car.Owner()));
}

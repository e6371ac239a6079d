#include "rules/hazards/heavy_load.h"

#include "core/state/remote_values.h"
#include "engine/core/time.h"
#include "rules/hazards/hazard_dialog.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(WeightStation, WeightLimit, isWeightCheckOk, display, OnWeightChekOK, isFree)
SCENE_OPERATIONS(WeightStation, Expect, ShowPopUp)
SCENE_FIELDS(CarLoad, isOnRoof)
SCENE_FIELDS(TruckRollOver_Trigger, allowedSpeedLimit, isRollingRight, reason, followedReason, isSpeedMaintained)
SCENE_OPERATIONS(TruckRollOver_Trigger, Lose)

void WeightStation::Expect()
{
    if (PlayerCar() && LevelController::Instance()->myCar->myRigidbody->mass < WeightLimit) isFree();
}

void WeightStation::ShowPopUp()
{
    if (!PlayerCar()) return;
    VehicleControl& car = *LevelController::Instance()->myCar;
    isWeightCheckOk = !isWeightCheckOk && car.myRigidbody->mass >= WeightLimit;
    if (!isWeightCheckOk) return;
    car.StopVehicle();
    StartRoutine(Weigh(car.myRigidbody->mass));
}

// The driver sees what he weighs, and then hears what that means.
Routine WeightStation::Weigh(float kilograms)
{
    constexpr float ToRead = 1.8f; // seconds
    if (display)
    {
        display->SetText(fmt::format("{:.1f} t", kilograms / 1000));
        co_await Seconds(ToRead);
    }
    Explain(*this, "WeightStationPopup", "WeightStationPopup.Text", &WeightStation::Weighed);
}

void WeightStation::Weighed()
{
    if (PlayerCar()) LevelController::Instance()->myCar->StartVehicle();
    OnWeightChekOK();
}

void CarLoad::OnFrame()
{
    Object* place = PlayerCar() ? PlayerCar()->Find(isOnRoof ? "Roof" : "Body") : nullptr;
    if (!place) return;
    if (Owner().Parent() != place)
    {
        if (Object* own = isOnRoof ? place->Find("Load") : nullptr) own->SetActive(false);
        Owner().SetParent(place);
    }
    const Vector3 foot{0, isOnRoof ? 0 : 1.95f, 0}; // about which it leans
    constexpr float Most = 10, Softness = 5, Haste = 4;
    const engine::RigidBody& car = *LevelController::Instance()->myCar->myRigidbody;
    const float pull = car.AngularVelocity().y * glm::length(car.Velocity()); // metres per second, each second
    lean = Lerp(lean, Clamp(pull * Softness, -Most, Most), std::min(Haste * time::Delta(), 1.0f));
    const Quaternion turn = AngleAxis(lean, Forward);
    Owner().SetLocalPosition(foot - turn * foot);
    Owner().SetLocalRotation(turn);
}

void TruckRollOver_Trigger::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other) && !upright) upright = CarOf(other)->carSetting.shiftCentre;
}

Vector3 TruckRollOver_Trigger::Side() const { return isRollingRight ? engine::Right : -engine::Right; }

bool TruckRollOver_Trigger::IsLying() const
{
    constexpr float OnItsSide = 0.85f; // cosine
    return PlayerCar() && glm::dot(PlayerCar()->Rotation() * Side(), -engine::Up) > OnItsSide;
}

void TruckRollOver_Trigger::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || !PlayerCar()) return;
    VehicleControl& car = *CarOf(other);
    if (judge::IsTooFast(car.speed, allowedSpeedLimit))
    {
        car.carSetting.shiftCentre += (engine::Up + Side()) * time::Delta();
        if (!std::exchange(hasLeaned, true)) judge::Blame(judge::Rule::Speed, Notice::Of(reason), &Owner());
    }
    else
        isSpeedMaintained = true;
    if (IsLying() && !IsCallPending("Lose")) CallLater("Lose", 1);
}

void TruckRollOver_Trigger::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (!IsLying()) PutUpright();
    const bool isKept = std::exchange(isSpeedMaintained, false), isWarned = std::exchange(hasLeaned, false);
    if (isKept && !isWarned) judge::Reward(0, KRVGameConstants::RoadSignsPoints, Notice::InCapitals(followedReason));
}

void TruckRollOver_Trigger::PutUpright() const
{
    if (upright && PlayerCar()) LevelController::Instance()->myCar->carSetting.shiftCentre = *upright;
}

// A video may let the drive go on: then the car stands again.
void TruckRollOver_Trigger::Lose()
{
    PutUpright();
    if (IsLying()) LevelController::Instance()->LoseTheGame();
}

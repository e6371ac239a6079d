#include "rules/zones/headlights.h"

#include "core/state/economy.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(DippedHeadlights, brokenMessage, followedMessage, isThankful)
SCENE_FIELDS(HeadlightsReminder, message)
SCENE_FIELDS(HighBeamReminder, message, patience)
SCENE_OPERATIONS(HighBeamReminder, SwitchOn)

namespace
{

bool IsAnybodyComing()
{
    constexpr float Far = 120, Beside = 12; // metres
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const Object& car = *PlayerCar();
    for (int i = 0; drivers && i < std::ssize(drivers->cars); ++i)
    {
        if (drivers->cars[i].lane == city::None) continue;
        const auto [position, rotation, steer] = drivers->PlaceOf(i);
        const Vector3 there = car.ToLocal(position);
        if (there.z > 0 && there.z < Far && std::abs(there.x) < Beside &&
            glm::dot(rotation * Forward, car.Forward()) < -0.5f)
            return true;
    }
    return false;
}

}

// Once.
void DippedHeadlights::OnTriggerEnter(Collider& other)
{
    const auto car = IsPlayerCar(other) ? CarOf(other) : Ref<VehicleControl>();
    if (!car) return;
    Owner().SetActive(false);
    if (car->isUpperHeadlight != VehicleControl::Beam::Low)
        return judge::Blame(judge::Rule::Headlights, Notice::Of(brokenMessage), &Owner());
    constexpr double Lately = 20; // seconds
    if (isThankful || time::Now() - car->dimmedAt < Lately)
        judge::Reward(KRVGameConstants::RoadSignsCoinsReward, 0, Notice::Of(followedMessage));
}

void HeadlightsReminder::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    Owner().SetActive(false);
    if (CarOf(other)->isUpperHeadlight != VehicleControl::Beam::Low)
        judge::Instruct(judge::Mood::Happy, Notice::Of(message));
}

bool HighBeamReminder::IsTooBright() const { return patience > 0 && IsAnybodyComing(); }

void HighBeamReminder::OnTriggerStay(Collider& other)
{
    if (hasAsked || !IsPlayerCar(other) || IsTooBright()) return;
    hasAsked = true;
    if (patience > 0 && CarOf(other)->isUpperHeadlight == VehicleControl::Beam::High) return;
    judge::Instruct(judge::Mood::Happy, Notice::Of(message));
    patience > 0 ? CallLater("SwitchOn", patience) : SwitchOn();
}

void HighBeamReminder::SwitchOn() const
{
    if (!PlayerCar() || IsTooBright()) return;
    VehicleControl& car = *LevelController::Instance()->myCar;
    while (car.isUpperHeadlight != VehicleControl::Beam::High) car.ToggleUpperDipper();
}

#include "rules/zones/headlights.h"

#include "core/state/economy.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/people/smart_pedestrian.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(DippedHeadlights, warning, brokenMessage, followedMessage, patience, isThankful)
SCENE_FIELDS(HeadlightsReminder, message)
SCENE_FIELDS(HighBeamReminder, message, brokenMessage, patience)

static constexpr double LongAgo = -1000; // seconds

void DippedHeadlights::OnEnable() { dazzled = 0; }

void DippedHeadlights::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || CarOf(other)->isUpperHeadlight == VehicleControl::Beam::Low) return;
    if (dazzled == 0 && patience > 0)
        judge::Instruct(Mood::Stern, Notice::Of(warning).While(this, [car = CarOf(other)] {
            return car && car->isUpperHeadlight != VehicleControl::Beam::Low;
        }));
    if ((dazzled += time::Delta()) < patience) return;
    Owner().SetActive(false);
    judge::Blame(judge::Rule::Headlights, Notice::Of(brokenMessage), &Owner());
}

void DippedHeadlights::OnTriggerExit(Collider& other)
{
    constexpr double Lately = 20; // seconds
    const auto car = IsPlayerCar(other) ? CarOf(other) : Ref<VehicleControl>();
    if (!car || car->isUpperHeadlight != VehicleControl::Beam::Low) return;
    Owner().SetActive(false);
    if (isThankful || time::Now() - std::exchange(car->dimmedAt, LongAgo) < Lately)
        judge::Reward(KRVGameConstants::RoadSignsCoinsReward, 0, Notice::Of(followedMessage));
}

void HeadlightsReminder::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    Owner().SetActive(false);
    const auto car = CarOf(other);
    const auto isHigh = [car] { return car->isUpperHeadlight == VehicleControl::Beam::High; };
    if (isHigh()) judge::Instruct(Mood::Happy, Notice::Of(message).While(car, isHigh));
}

bool HighBeamReminder::IsRoadFree()
{
    constexpr float Far = 120, FarOnFoot = 50, Beside = 12; // metres
    constexpr float Bend = 0.2f;                            // metres more to the side for each ahead
    constexpr float Soon = 3;                               // seconds, in which others come nearer
    const Object& car = *PlayerCar();
    const auto isAhead = [&](Vector3 place, float far) {
        const Vector3 there = car.ToLocal(place);
        return there.z > 0 && there.z < far && std::abs(there.x) < Beside + there.z * Bend;
    };
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    for (int i = 0; drivers && i < std::ssize(drivers->cars); ++i)
        if (const traffic::Driver& other = drivers->cars[i];
            other.lane != city::None && isAhead(drivers->PlaceOf(i).position, Far + other.speed * Soon))
            return false;
    return std::ranges::none_of(Crowd::Get().People(), [&](const SmartPedestrian* one) {
        return one->IsRunning() && isAhead(one->Owner().Position(), FarOnFoot);
    });
}

// Whom the driver will see in a moment.
static bool IsSomebodyNear(const Object& car)
{
    constexpr float Soon = 35; // metres
    return std::ranges::any_of(FindComponents<DippedHeadlights>(), [&](const DippedHeadlights* zone) {
        const float ahead = car.ToLocal(zone->Owner().Position()).z;
        return ahead > 0 && ahead < Soon;
    });
}

void HighBeamReminder::OnTriggerStay(Collider& other)
{
    constexpr double Pause = 10; // seconds between two requests
    if (!IsPlayerCar(other)) return;
    VehicleControl& car = *CarOf(other);
    if (car.isUpperHeadlight == VehicleControl::Beam::High || !IsRoadFree()) return void(hasAsked = false);
    const double now = time::Now();
    if (!hasAsked)
    {
        if (now - askedAt < Pause || IsSomebodyNear(car.Owner())) return;
        hasAsked = true;
        askedAt = now;
        car.dimmedAt = LongAgo; // it was for nobody who still comes
        judge::Instruct(Mood::Happy, Notice::Of(message).While(this, [this] { return hasAsked; }));
    }
    if (car.speed < 1) askedAt = now;
    if (now - askedAt < patience) return;
    askedAt = now;
    judge::Blame(judge::Rule::Headlights, Notice::Of(brokenMessage), &Owner(), "Advice.HighBeam");
}

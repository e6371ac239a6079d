#include "rules/zones/standing_zones.h"

#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(NoParkingLane, reason)
SCENE_FIELDS(FireHouse_Trigger)

// Behind a car that has stopped, before people or at a red light nobody chooses where he stands.
static bool HasToStand()
{
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    return player && player->place && player->idle == 0;
}

void NoParkingLane::OnTriggerStay(Collider& other)
{
    constexpr float Standing = 1; // as the speedometer shows it
    if (!IsPlayerCar(other) || !LevelController::Instance() || CarOf(other)->speed > Standing || HasToStand()) return;
    judge::Blame(judge::Rule::NoStopping, Notice::Of(reason),
                 &Owner()); // as long as the car stands there, it is one deed
}

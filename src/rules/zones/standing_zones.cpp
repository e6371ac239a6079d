#include "rules/zones/standing_zones.h"

#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(NoParkingLane, reason)
SCENE_FIELDS(FireHouse_Trigger)

void NoParkingLane::OnTriggerStay(Collider& other)
{
    constexpr float Standing = 1; // as the speedometer shows it
    if (!IsPlayerCar(other) || !LevelController::Instance() || CarOf(other)->speed > Standing || judge::IsHeldUp())
        return;
    judge::Blame(judge::Rule::NoStopping, Notice::Of(reason),
                 &Owner()); // as long as the car stands there, it is one deed
}

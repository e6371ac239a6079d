#include "rules/zones/standing_zones.h"

#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(NoParkingLane, reason)
SCENE_FIELDS(FireHouse_Trigger)

void NoParkingLane::OnTriggerStay(Collider& other)
{
    constexpr float Standing = 1; // as the speedometer shows it
    constexpr float Moment = 2;   // seconds, in which one turns round, or lets somebody drive out
    if (!IsPlayerCar(other) || !LevelController::Instance()) return;
    const bool stands = CarOf(other)->speed <= Standing && !judge::IsHeldUp();
    stood = stands ? stood + time::Delta() : 0;
    // As long as the car stands there, it is one deed.
    if (stood > Moment) judge::Blame(judge::Rule::NoStopping, Notice::Of(reason), &Owner());
}

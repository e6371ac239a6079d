#include "rules/zones/standing_zones.h"

#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(NoParkingLane, reason)
SCENE_FIELDS(FireHouse_Trigger)

void NoParkingLane::OnTriggerStay(Collider& other)
{
    constexpr float Standing = 1; // as the speedometer shows it
    if (!IsPlayerCar(other) || !LevelController::Instance() || CarOf(other)->speed > Standing) return;
    judge::CountBrokenRule(*this);
    if (!std::exchange(isTold, true)) judge::Say(0, Notice::Of(reason));
}

void NoParkingLane::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other)) isTold = false;
}

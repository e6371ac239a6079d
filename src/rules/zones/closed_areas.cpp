#include "rules/zones/closed_areas.h"

#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(HOVL, isPassengerMoreThanOne, reason)
SCENE_FIELDS(RestrictedArea, msg, relatedObj, signalDodge)
SCENE_FIELDS(ColliderGeneric, DistanceMessage)
SCENE_OPERATIONS(ColliderGeneric, DisableObj)

void HOVL::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (const auto* car = CarOf(other)->Get<Cars>()) isPassengerMoreThanOne = car->isHeavyVehicle;
    if (isPassengerMoreThanOne || !LevelController::Instance() || !judge::HasHud()) return;
    judge::Blame(judge::Rule::Lane, Notice::Of(reason), &Owner());
}

void RestrictedArea::OnCollisionEnter(const Collision& collision)
{
    if (IsPlayerCar(collision)) judge::Instruct(Mood::Calm, Notice::Of("Rules.Restricted"));
}

void RestrictedArea::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (signalDodge) return judge::LoseIfHealthIsGone();
    if (std::exchange(msgDisplayed, true)) return;
    for (const auto& object : relatedObj)
        if (object) object->SetActive(false);
    judge::Instruct(Mood::Stern, Notice::Of(msg));
}

void ColliderGeneric::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other)) judge::Warn(Notice::InCapitals(DistanceMessage));
}

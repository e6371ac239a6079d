#include "rules/zones/headlights.h"

#include "core/state/economy.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(DippedHeadlights, brokenMessage, followedMessage)
SCENE_FIELDS(HeadlightsReminder, message)

// Once.
void DippedHeadlights::OnTriggerEnter(Collider& other)
{
    const auto car = IsPlayerCar(other) ? CarOf(other) : Ref<VehicleControl>();
    if (!car) return;
    Owner().SetActive(false);
    if (car->isUpperHeadlight != VehicleControl::Beam::Low)
        return judge::Blame(judge::Rule::Headlights, Notice::Of(brokenMessage), &Owner());
    judge::Reward(KRVGameConstants::RoadSignsCoinsReward, 0, Notice::Of(followedMessage));
}

void HeadlightsReminder::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    Owner().SetActive(false);
    if (CarOf(other)->isUpperHeadlight != VehicleControl::Beam::Low)
        judge::Instruct(judge::Mood::Happy, Notice::Of(message));
}

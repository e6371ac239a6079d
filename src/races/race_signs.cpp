#include "races/race_signs.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

using namespace engine;

SCENE_FIELDS(MultiplayerAICarFollowSigns, OnStopOver, delay, followSign, stopCar)
SCENE_FIELDS(MultiplayerAICarFollowSpeedLimit, speedLimit, followSign, isEndPoint)

// The rule of a signal belongs to those who judge the player, above the traffic: known by its name.
void MultiplayerAICarFollowSigns::OnEnable()
{
    isTrafficSignal = std::ranges::any_of(Owner().Components(), [](const auto& each) {
        return each->Class().name == std::string_view("TrafficSignalTrigger");
    });
}

void MultiplayerAICarFollowSigns::OnDisable()
{
    if (delay <= 0) OnStopOver();
}

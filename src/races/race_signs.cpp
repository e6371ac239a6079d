#include "races/race_signs.h"

#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"
#include "engine/core/scene.h"
#include "races/rival_points.h"

using namespace engine;

SCENE_FIELDS(MultiplayerAICarFollowSigns, OnStopOver, delay, followSign, stopCar)
SCENE_FIELDS(MultiplayerAICarFollowSpeedLimit, speedLimit, followSign, isEndPoint)

// The rule of a signal belongs to the folder that judges the player, above this one: known by its name.
void MultiplayerAICarFollowSigns::OnEnable()
{
    isTrafficSignal = std::ranges::any_of(Owner().Components(), [](const auto& each) {
        return each->Class().name == std::string_view("TrafficSignalTrigger");
    });
}

int MultiplayerAICarFollowSigns::Points() const
{
    return !followSign       ? 0
           : isTrafficSignal ? KRVGameConstants::TrafficSignalPoints
                             : KRVGameConstants::RoadSignsPoints;
}

void MultiplayerAICarFollowSigns::Pass()
{
    if (!std::exchange(isPassed, true) && followSign) EarnForRule(Points());
}

// The display of a race asks several times a second.
int MultiplayerAICarFollowSigns::PointsOfAll()
{
    int points = 0;
    for (const auto& sign : alive)
        if (sign && sign->Owner().IsActive()) points += sign->Points();
    return points;
}

int MultiplayerAICarFollowSigns::PointsAhead()
{
    int points = 0;
    for (const auto& sign : alive)
        if (sign && sign->Owner().IsActive() && !sign->isPassed) points += sign->Points();
    return points;
}

void MultiplayerAICarFollowSigns::OnDisable()
{
    if (delay <= 0) OnStopOver();
}

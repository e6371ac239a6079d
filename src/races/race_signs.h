// What the opponent of a race obeys on the way. Stand on the zones of signs, signals, speed limits and of the finish.
#pragma once

#include "engine/core/event.h"
#include "engine/physics/collider.h"
#include "framework/game/newest.h"

class MultiplayerAICarFollowSigns : public framework::Newest<MultiplayerAICarFollowSigns>
{
    COMPONENT(MultiplayerAICarFollowSigns)

public:
    engine::Event<> OnStopOver;
    float delay = 3;        // seconds to stand; 0: until the zone is switched off
    bool followSign = true; // which earns points
    bool stopCar = true;
    bool isTrafficSignal = false; // found out when the zone is switched on
    bool isPassed = false;        // by the opponent

    void Pass();

    static int PointsOfAll(); // of a race: what its way pays where all are kept
    static int PointsAhead(); // those that the opponent hasn't passed yet

private:
    int Points() const;
    void OnEnable() override;
    void OnDisable() override;
};

class MultiplayerAICarFollowSpeedLimit : public engine::Component
{
    COMPONENT(MultiplayerAICarFollowSpeedLimit)

public:
    float speedLimit = 30; // on the speedometer, inside the zone
    bool followSign = true;
    bool isEndPoint = false; // the finish
};

// What stands along the road for the rules: flaggers, boards with the names of signs, and a word of praise.
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/event.h"
#include "framework/localisation/localisable.h"

// Flaggers begin to wave when the player comes.
class Flaggers_Trigger : public Component
{
    COMPONENT(Flaggers_Trigger)

public:
    std::vector<Ref<Animator>> allFlaggerAnimators;

private:
    void OnTriggerEnter(Collider& other) override;
};

// A stretch along which a sign holds: who leaves it without having broken the rule gets race points, once.
class RoadsignFollowDetect : public Component
{
    COMPONENT(RoadsignFollowDetect)

public:
    bool isRoadSignFollowed = true;
    LocalisableText NotificationMessage;

    void RoadSignNotFollowed() { isRoadSignFollowed = false; } // for OneWay.OnBreakingSignal

private:
    void OnTriggerExit(Collider& other) override;
};

// On the text of a board: the name of one of the level's signs.
class AssignRoadSignName : public Component
{
    COMPONENT(AssignRoadSignName)

public:
    int signIndex = 0;

private:
    void OnStart() override;
};

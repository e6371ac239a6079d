// What stands along the road for the rules: boards with the names of signs, and a word of praise.
#pragma once

#include "engine/core/component.h"
#include "framework/localisation/localisable.h"

// A stretch along which a sign holds: leaving it, driving forward, without having broken the rule brings race points, once.
class RoadsignFollowDetect : public Component
{
    COMPONENT(RoadsignFollowDetect)

public:
    bool isRoadSignFollowed = true;
    LocalisableText NotificationMessage;
    // No praise either once another rule was broken, or the object was hit, since it was switched on.
    bool isStrict = false;
    int most = 0; // as the speedometer shows it: no praise for whoever was always faster since then; 0: any

    void RoadSignNotFollowed() { isRoadSignFollowed = false; } // for KeepOut.broken

private:
    void OnEnable() override;
    void OnFixedStep() override;
    void OnTriggerExit(Collider& other) override;

    double begun = 0;  // seconds
    float slowest = 0; // as the speedometer shows it
};

// On the text of a board: the name of one of the level's signs.
class AssignRoadSignName : public Component
{
    COMPONENT(AssignRoadSignName)

public:
    int signIndex = 0;

private:
    void OnStart() override;
    void Show() const;
};

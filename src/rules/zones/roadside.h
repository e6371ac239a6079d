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
    bool isStrict =
        false; // no praise either once another rule was broken, or the object was hit, since it was switched on

    int most = 0; // as the speedometer shows it: no praise for whoever is faster; 0: any

    void RoadSignNotFollowed() { isRoadSignFollowed = false; } // for KeepOut.broken

private:
    void OnEnable() override;
    void OnTriggerExit(Collider& other) override;

    double begun = 0; // seconds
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

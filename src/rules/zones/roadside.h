// What stands along the road for the rules: boards with the names of signs, and a word of praise.
#pragma once

#include "engine/core/component.h"
#include "framework/localisation/localisable.h"

// A stretch along which a sign holds: who leaves it, driving forward, without having broken the rule gets race points, once.
class RoadsignFollowDetect : public Component
{
    COMPONENT(RoadsignFollowDetect)

public:
    bool isRoadSignFollowed = true;
    LocalisableText NotificationMessage;
    bool isStrict =
        false; // no praise either for who has broken anything else, or hit it, since the object was switched on

    void RoadSignNotFollowed() { isRoadSignFollowed = false; } // for OneWay.OnBreakingSignal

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
    bool LanguageChanged(const LocalisationChangedMessage&);
};

// What stands along the road for the rules: boards with the names of signs, and a word of praise.
#pragma once

#include "engine/core/component.h"
#include "framework/localisation/localisable.h"

// A stretch along which a sign holds: who leaves it without having broken the rule gets race points, once.
class RoadsignFollowDetect : public Component
{
    COMPONENT(RoadsignFollowDetect)

public:
    bool isRoadSignFollowed = true;
    LocalisableText NotificationMessage;
    Ref<Object> about; // whatever rule is broken there hasn't been kept; none: only what calls the next one

    void RoadSignNotFollowed() { isRoadSignFollowed = false; } // for OneWay.OnBreakingSignal

private:
    void OnCreate() override;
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
    void Show() const;
    bool LanguageChanged(const LocalisationChangedMessage&);
};

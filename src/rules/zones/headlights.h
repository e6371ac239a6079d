// Where others come towards the driver at night: from where he sees them until they have passed. He is told to dip his headlights,
// and blamed if he goes on dazzling them.
#pragma once

#include "engine/physics/collider.h"
#include "framework/localisation/localisable.h"

class DippedHeadlights : public Component
{
    COMPONENT(DippedHeadlights)

public:
    LocalisableText warning, brokenMessage = LocalisableText::CreateLocalised("Rules.Headlights.Broken"),
                             followedMessage = LocalisableText::CreateLocalised("Rules.Headlights.Followed");
    float patience = 2.5f;   // seconds; 0: without a warning
    bool isThankful = false; // also to whoever hasn't dimmed them for this

private:
    void OnEnable() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    float dazzled = 0; // seconds
};

// A while before: tells who has the high beam on.
class HeadlightsReminder : public Component
{
    COMPONENT(HeadlightsReminder)

public:
    LocalisableText message;

private:
    void OnTriggerEnter(Collider& other) override;
};

// Where the road ahead is dark: asks for the high beam while nobody is there whom it would dazzle. Whoever doesn't heed it has to be
// blamed, or the lesson could be won on low beam, with nothing to dim.
class HighBeamReminder : public Component
{
    COMPONENT(HighBeamReminder)

public:
    LocalisableText message, brokenMessage = LocalisableText::CreateLocalised("Rules.HighBeam");
    float patience = 4; // seconds

    static bool IsRoadFree(); // nobody ahead of the player, in a car or on foot

private:
    void OnTriggerStay(Collider& other) override;

    bool hasAsked = false;
    double askedAt = -1000; // seconds
};

// Where others come towards the driver at night: the headlights must be dipped by then, else they dazzle.
#pragma once

#include "engine/physics/collider.h"
#include "framework/localisation/localisable.h"

class DippedHeadlights : public Component
{
    COMPONENT(DippedHeadlights)

public:
    LocalisableText brokenMessage = LocalisableText::CreateLocalised("Rules.Headlights.Broken"),
                    followedMessage = LocalisableText::CreateLocalised("Rules.Headlights.Followed");
    bool isThankful = false; // also to whoever hasn't dimmed them for this

private:
    void OnTriggerEnter(Collider& other) override;
};

// A while before: tells who hasn't dimmed them yet.
class HeadlightsReminder : public Component
{
    COMPONENT(HeadlightsReminder)

public:
    LocalisableText message;

private:
    void OnTriggerEnter(Collider& other) override;
};

// Where the road ahead is dark and nobody comes: asks for the high beam. Whoever doesn't heed it gets it from the instructor, for
// what the lesson teaches is to dim it.
class HighBeamReminder : public Component
{
    COMPONENT(HighBeamReminder)

public:
    LocalisableText message;
    float patience = 4; // seconds. 0: he switches it on at once, whoever comes

    void SwitchOn() const;

private:
    void OnTriggerStay(Collider& other) override;
    bool IsTooBright() const; // for somebody

    bool hasAsked = false;
};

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

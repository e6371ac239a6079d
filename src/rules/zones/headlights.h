// Where others come towards the driver at night: he has dipped his headlights before he meets them, else he dazzles them.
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

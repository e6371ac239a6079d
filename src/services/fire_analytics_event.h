// Events that a scene sends by itself: on a tap of the button on the same object, or when the object appears.
#pragma once

#include "engine/core/component.h"

#include <string>
#include <vector>

struct EventParameters
{
    std::string parameter, value;
};

// Tells the level too; also on a change of the toggle on the same object, for as long as that is on.
class FireMultipleAnalyticsEvent : public Component
{
    COMPONENT(FireMultipleAnalyticsEvent)

public:
    std::string EventLabel;
    std::vector<EventParameters> Parameters; // without any, nothing is sent
    bool FireOnStart = false;

    virtual void FireAnEvent();

private:
    void OnStart() override;
};

class FireGarageOpenEvent : public FireMultipleAnalyticsEvent
{
    COMPONENT(FireGarageOpenEvent)

public:
    std::string Source = "home_screen";

    void FireAnEvent() override;
};

// One event with one parameter: on a tap of the button on the same object, or when the object appears.
#pragma once

#include "engine/core/component.h"

class FireAnalyticsEvent : public Component
{
    COMPONENT(FireAnalyticsEvent)

public:
    std::string EventLabel, EventParameter, EventValue;
    bool FireOnStart = false, FireOnEnable = false;

    virtual void FireAnEvent();

private:
    void OnCreate() override;
    void OnEnable() override;
};

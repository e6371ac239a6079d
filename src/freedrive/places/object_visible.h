// Tells when a renderer of its object comes into the view of a camera, and when no camera sees it any more.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"

class ObjectVisible : public Component
{
    COMPONENT(ObjectVisible)

public:
    Event<> OnObjectVisible, OnObjectInVisible;

private:
    void OnVisible() override { OnObjectVisible(); }
    void OnInvisible() override { OnObjectInVisible(); }
};

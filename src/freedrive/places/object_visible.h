// Tells when a renderer of its object comes into the view of a camera, and when no camera sees it any more.
#pragma once

#include "engine/core/component.h"

#include <functional>

class ObjectVisible : public Component
{
    COMPONENT(ObjectVisible)

public:
    std::function<void()> OnObjectVisible, OnObjectInVisible;

private:
    void OnVisible() override;
    void OnInvisible() override;
};

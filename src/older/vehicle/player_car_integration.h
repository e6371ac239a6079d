// Puts a new car's body and wheels on the rig that it stands below, in place of the old ones, and hands its lamps over.
//
// Both are built like Cars/Car: "Body", with its lamps and doors, and "Wheels".
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class PlayerCarIntegration : public Component
{
    COMPONENT(PlayerCarIntegration)

public:
    Ref<Object> newCar;

    void DestroyWheels(); // the colliders of the old ones

private:
    void OnCreate() override;
};

// What brings the traffic into a level, or keeps it out, and what it leaves behind.
#pragma once

#include "engine/core/ref.h"
#include "engine/physics/collider.h"
#include "framework/game/singleton.h"

// Switches the traffic of the free drive on.
class TrafficCarActivator : public Component
{
    COMPONENT(TrafficCarActivator)

public:
    Ref<Object> trafficCarObject; // switched off in the scene

private:
    void OnCreate() override;
};

// Goes along with the camera. In the first three lessons the streets are still quiet: its object is switched off there. The free
// drive has a traffic of its own.
class AssignTrafficToCamera : public Component
{
    COMPONENT(AssignTrafficToCamera)

private:
    void OnCreate() override;
    void OnStart() override;
};

// The cars that stand at the roadside, for all scenes.
class ParkedCarsContainer : public framework::SingletonPersistant<ParkedCarsContainer>
{
    COMPONENT(ParkedCarsContainer)

public:
    std::vector<Ref<Object>> allCars; // templates
};

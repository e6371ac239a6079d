// Stretches of road that change how the player's car drives.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

#include <vector>

class VehicleControl;

// The car can't go faster there.
class PlayerCarSpeedLimiter : public Component
{
    COMPONENT(PlayerCarSpeedLimiter)

public:
    float LimitSpeed = 15; // as the speedometer shows it
    float OgSpeed = 0;     // the car's top speed without any such zone

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;
    void Leave(VehicleControl& car);

    bool isInside = false;                                         // the car
    static inline std::vector<Ref<PlayerCarSpeedLimiter>> entered; // they may overlap; the last one counts
};

// The road is slippery: the more the driver steers, the less the tyres hold, unless the car is slow.
class SkidSign : public Component
{
    COMPONENT(SkidSign)

public:
    int skidSpeedLimit = 20; // as the speedometer shows it; below, the grip comes back
    float ogStiffness = 0;   // of the car's tyres on a dry road
    bool isOGStiffnessSet = false;

private:
    void OnFrame() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;
};

// So steep that the car rolls back there as soon as no pedal holds it.
class SteepHill : public Component
{
    COMPONENT(SteepHill)

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    int inside = 0;      // colliders of the car
    float elsewhere = 0; // its rolling brake
};

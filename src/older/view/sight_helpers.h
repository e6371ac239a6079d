// What scenes do to keep the player's car in view where a fading tree is not enough.
#pragma once

#include "engine/physics/collider.h"
#include "engine/render/camera.h"

// A volume in which the camera sees everything at any distance, such as the top of a hill.
class CullingOffTrigger : public Component
{
    COMPONENT(CullingOffTrigger)

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override { SeeAll(false); }
    void SeeAll(bool on);

    std::map<std::string, float> limits; // of the camera's layers, until it leaves
    bool seesAll = false;
};

// A volume whose own roof hides the car from above: what it shows goes while the car is in there.
class ObstacleHider : public Component
{
    COMPONENT(ObstacleHider)

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Show(bool on) const;
};

// Whatever it stands on casts no shadow, nor does what is below.
class ShadowIgnoreLayers : public Component
{
    COMPONENT(ShadowIgnoreLayers)
    void OnCreate() override;
};

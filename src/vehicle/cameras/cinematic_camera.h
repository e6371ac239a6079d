// The film that a challenge begins with: cameras go around the player's car, one after the other. Stands on
// "CarCameraSetup_Cinematic", whose animator moves them and switches them on and off.
#pragma once

#include "engine/animation/animator.h"
#include "engine/cameras/target_group.h"
#include "engine/cameras/virtual_camera.h"
#include "framework/game/newest.h"
#include "vehicle/driving/vehicle_control.h"

// Lets the group be in the middle of the car's wheels.
void StandAmongWheels(TargetGroup& group, const VehicleControl& car);

class CarCameraSystem_Cenimatic : public Newest<CarCameraSystem_Cenimatic>
{
    COMPONENT(CarCameraSystem_Cenimatic)

public:
    Ref<Animator> track;
    Ref<TargetGroup> BoundingAnchors; // stands in the middle of the car's wheels
    Ref<VirtualCamera> acrossRoof;    // sees the opponent on the other side, however tall the player's car is

    void Play();
    void End(); // before it is over
    bool IsPlaying() const { return track->State() == "Film"; }

private:
    void OnStart() override;
};

#include "vehicle/cameras/cinematic_camera.h"

#include "engine/cameras/virtual_camera.h"
#include "vehicle/my_car_control.h"

SCENE_FIELDS(CarCameraSystem_Cenimatic, track, BoundingAnchors)
SCENE_NEEDS(CarCameraSystem_Cenimatic, track, BoundingAnchors)
SCENE_OPERATIONS(CarCameraSystem_Cenimatic, Play)

void StandAmongWheels(TargetGroup& group, const VehicleControl& car)
{
    const ConnectWheel& wheels = car.carWheels.wheels;
    group.Clear();
    for (const Ref<Object>& wheel : {wheels.frontLeft, wheels.backLeft, wheels.frontRight, wheels.backRight})
        group.Add(*wheel);
}

void CarCameraSystem_Cenimatic::OnStart()
{
    const auto* car = FindComponent<MyCarControl>();
    if (!car) return;
    for (auto* camera : Owner().GetAllInChildren<VirtualCamera>(true)) camera->follow = &car->Owner();
    StandAmongWheels(*BoundingAnchors, *car);
}

void CarCameraSystem_Cenimatic::Play() { track->Play("Film"); }

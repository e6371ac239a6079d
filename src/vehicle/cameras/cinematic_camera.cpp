#include "vehicle/cameras/cinematic_camera.h"

#include "engine/cameras/virtual_camera.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/driving/my_car_control.h"
#include "vehicle/looks/cars.h"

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
    // The film was made around a car of the usual length. Around a longer one, each camera stands farther out on its side.
    constexpr float UsualHalf = 2.2f; // metres
    const float farther = std::max(BodyBounds(car->Get<Cars>()).extents.z - UsualHalf, 0.0f);
    for (auto* camera : Owner().GetAllInChildren<VirtualCamera>(true))
    {
        Object& filmed = CreateObject("Filmed", &car->Owner());
        filmed.SetLocalPosition(AngleAxis(camera->heading, Up) * Vector3(0, 0, -farther));
        camera->follow = filmed;
    }
    StandAmongWheels(*BoundingAnchors, *car);
}

void CarCameraSystem_Cenimatic::Play() { track->Play("Film"); }

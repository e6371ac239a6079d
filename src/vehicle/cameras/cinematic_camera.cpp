#include "vehicle/cameras/cinematic_camera.h"

#include "engine/app/screen.h"
#include "engine/cameras/virtual_camera.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/driving/my_car_control.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(CarCameraSystem_Cenimatic, track, BoundingAnchors, acrossRoof)
SCENE_NEEDS(CarCameraSystem_Cenimatic, track, BoundingAnchors, acrossRoof)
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
    const Bounds body = BodyBounds(car->Get<Cars>());
    const float farther = std::max(body.extents.z - UsualHalf, 0.0f);
    const float wider = screen::IsUpright() ? 1.45f : 1; // for both ends of the car to be in the picture
    for (auto* camera : Owner().GetAllInChildren<VirtualCamera>(true))
    {
        Object& filmed = CreateObject("Filmed", &car->Owner());
        filmed.SetLocalPosition(AngleAxis(camera->heading, Up) * Vector3(0, 0, -farther));
        camera->follow = filmed;
        camera->fieldOfView *= wider;
    }
    StandAmongWheels(*BoundingAnchors, *car);
    BoundingAnchors->Owner().SetRotation(car->Owner().Rotation()); // the opponent is beside it, whatever the street

    // So high that the roof hides only the lower half of a car in the next lane.
    constexpr float NextLane = 4, Half = 1; // metres
    const float roof = body.Max().y, side = body.extents.x, away = farther - acrossRoof->offset.z;
    acrossRoof->offset.y = roof + (roof - Half) / (NextLane - side) * (away + side);
}

void CarCameraSystem_Cenimatic::Play() { track->Play("Film"); }

void CarCameraSystem_Cenimatic::End() { track->Play("Waiting"); }

#include "vehicle/player_car_integration.h"

#include "engine/core/field_types.h"
#include "vehicle/cars.h"

SCENE_FIELDS(PlayerCarIntegration, newCar)
SCENE_NEEDS(PlayerCarIntegration, newCar)
SCENE_OPERATIONS(PlayerCarIntegration, DestroyWheels)

void PlayerCarIntegration::OnCreate()
{
    Object& rig = Owner();
    auto* vehicle = Get<VehicleControl>();
    auto* car = Get<Cars>();
    car->SetEnabled(false);
    Ref<Object> oldBody = rig.Find("Body"), oldWheels = rig.Find("Wheels");
    Ref<Object> newBody = newCar->Find("Body"), newWheels = newCar->Find("Wheels");

    ConnectWheel& wheels = vehicle->carWheels.wheels;
    wheels.frontRight = newWheels->Find("FrontRight");
    wheels.frontLeft = newWheels->Find("FrontLeft");
    wheels.backRight = newWheels->Find("BackRight");
    wheels.backLeft = newWheels->Find("BackLeft");

    vehicle->reverseLights = {newBody->Find("Reverse_Lights")};
    vehicle->brakeLightsObj = {newBody->Find("Tail_Lights")};
    vehicle->leftBlinker.clear();
    vehicle->rightBlinker.clear();
    for (Object* blinker : newBody->Find("Blinkers")->Children())
    {
        if (blinker->name.find("left") != std::string::npos) vehicle->leftBlinker.emplace_back(blinker);
        if (blinker->name.find("right") != std::string::npos) vehicle->rightBlinker.emplace_back(blinker);
    }
    for (const char* kept : {"Headlights", "dipper headlights", "Shadow"}) oldBody->Find(kept)->SetParent(newBody);

    if (newBody->Find("Doors"))
    {
        car->leftDoor = newBody->Find("Doors/Door_Left")->Get<MeshRenderer>();
        car->rightDoor = newBody->Find("Doors/Door_Right")->Get<MeshRenderer>();
    }
    car->body = newBody->Get<MeshRenderer>();
    car->carName = rig.name;

    oldBody->Destroy();
    oldWheels->Destroy();
    newBody->SetParent(&rig);
    newWheels->SetParent(&rig);
    newCar->Destroy();
    CallLater("DestroyWheels", 1);
}

void PlayerCarIntegration::DestroyWheels()
{
    const auto& used = Get<VehicleControl>()->wheels;
    for (auto* wheel : Owner().GetAllInChildren<WheelCollider>())
        if (std::ranges::find(used, wheel, [](const auto& one) { return one.collider.Get(); }) == used.end())
            wheel->Owner().Destroy();
    Destroy(this);
}

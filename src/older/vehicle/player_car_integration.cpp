/*
 * Exchanges the body and wheels of a rig once, on creation. It finds the old and new parts, points
 * the VehicleControl and Cars beside it to the new ones, saves some objects from the old body, and
 * only then destroys the old parts and moves the new ones over. A later call removes the wheel
 * colliders that are no longer used, and then this component. Both components and the names looked
 * up without a check have to be there.
 */
#include "older/vehicle/player_car_integration.h"

#include "engine/core/field_types.h"
#include "engine/render/light.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(PlayerCarIntegration, newCar)
SCENE_NEEDS(PlayerCarIntegration, newCar)
SCENE_OPERATIONS(PlayerCarIntegration, DestroyWheels)

void PlayerCarIntegration::OnCreate()
{
    Object& rig = Owner();
    auto* vehicle = Get<VehicleControl>();
    auto* car = Get<Cars>();
    car->SetEnabled(false);
    // All four are found before anything moves, while each name still belongs to one child of its
    // parent.
    Ref<Object> oldBody = rig.Find("Body"), oldWheels = rig.Find("Wheels");
    Ref<Object> newBody = newCar->Find("Body"), newWheels = newCar->Find("Wheels");

    ConnectWheel& models = vehicle->carWheels.wheels;
    const std::pair<const char*, Ref<Object>*> wheels[] = {{"FrontRight", &models.frontRight},
                                                           {"FrontLeft", &models.frontLeft},
                                                           {"BackRight", &models.backRight},
                                                           {"BackLeft", &models.backLeft}};
    // The table has the order of vehicle->wheels: 0 is the front right one, 3 the back left one.
    // Each model goes to both places, so that they agree.
    for (size_t i = 0; i < std::size(wheels); ++i)
        *wheels[i].second = vehicle->wheels[i].wheel = newWheels->Find(wheels[i].first);

    vehicle->reverseLights = {newBody->Find("Reverse_Lights")};
    vehicle->brakeLightsObj = {newBody->Find("Tail_Lights")};
    vehicle->carLights.brakeLights.clear();
    if (Object* lamps = newBody->Find("Tail_Lights/BrakeLamps"))
        if (auto* light = lamps->Get<Light>()) vehicle->carLights.brakeLights.emplace_back(light);
    vehicle->leftBlinker.clear();
    vehicle->rightBlinker.clear();
    for (Object* blinker : newBody->Find("Blinkers")->Children())
    {
        // The name alone decides the side, and case counts: "blinker_left" is taken,
        // "Blinker_Left" is not.
        if (blinker->name.find("left") != std::string::npos) vehicle->leftBlinker.emplace_back(blinker);
        if (blinker->name.find("right") != std::string::npos) vehicle->rightBlinker.emplace_back(blinker);
    }
    // These have to leave the old body before it is destroyed, or they would go with it. Those
    // that it lacks are skipped.
    for (const char* name : {"Headlights", "dipper headlights", "Shadow"})
        if (Object* kept = oldBody->Find(name)) kept->SetParent(newBody);

    // Doors are optional, but where there are any, both sides are needed.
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
    // Body and wheels hang on the rig by now, so only the rest of the new car goes.
    newCar->Destroy();
    CallLater("DestroyWheels", 1);
}

void PlayerCarIntegration::DestroyWheels()
{
    const auto& used = Get<VehicleControl>()->wheels;
    // A collider is kept if an entry of the vehicle's wheels refers to it; otherwise its whole
    // object goes.
    for (auto* wheel : Owner().GetAllInChildren<WheelCollider>())
        if (std::ranges::find(used, wheel, [](const auto& one) { return one.collider.Get(); }) == used.end())
            wheel->Owner().Destroy();
    Destroy(this);
}

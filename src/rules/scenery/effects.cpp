#include "rules/scenery/effects.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "rules/player_car.h"
#include "traffic/cars/traffic_switches.h"

SCENE_FIELDS(LightFlashing, time, min, max, useSmooth, smoothTime)
SCENE_OPERATIONS(LightFlashing, OneLightChange)
SCENE_FIELDS(GenerateRandomCars, cars, myCar)
SCENE_FIELDS(RandomObjectEnabler, ObjectList)
SCENE_FIELDS(TowardsCam)

void LightFlashing::OnStart()
{
    light = Get<Light>();
    if (!useSmooth) StartRoutine(Flicker());
}

Routine LightFlashing::Flicker()
{
    while (true)
    {
        co_await Seconds(time);
        OneLightChange();
    }
}

void LightFlashing::OneLightChange() { light->intensity = random::Float(min, max); }

void LightFlashing::OnFrame()
{
    if (useSmooth)
        light->intensity = Lerp(light->intensity, random::Float(min, max), Clamp01(engine::time::Delta() * smoothTime));
}

void GenerateRandomCars::OnStart()
{
    const auto container = ParkedCarsContainer::Instance();
    const auto& all = cars.empty() && container ? container->allCars : cars;
    if (!myCar || all.empty()) return;
    myCar->Destroy();
    myCar = Instantiate(*random::Pick(all), &Owner());
    myCar->SetLocalPosition({});
    myCar->SetLocalRotation(Quaternion(1, 0, 0, 0));
}

void RandomObjectEnabler::OnStart()
{
    const float share = 1 / static_cast<float>(ObjectList.size());
    for (const auto& object : ObjectList) object->SetActive(random::Chance(share));
}

void TowardsCam::OnFrame()
{
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vector3 way = camera->Owner().Position() - Owner().Position();
    Owner().SetRotation(LookRotation({way.x, 0, way.z}));
}

void TowardsCam::Show(const Collider& other, bool on) const
{
    if (IsPlayerCar(other) && !Owner().Children().empty()) Owner().Children()[0]->SetActive(on);
}

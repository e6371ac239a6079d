#include "rules/scenery/effects.h"

#include "core/state/progress.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "rules/player_car.h"
#include "traffic/cars/traffic_switches.h"

SCENE_FIELDS(LightFlashing, time, min, max, useSmooth, smoothTime, mGlow)
SCENE_OPERATIONS(LightFlashing, OneLightChange)
SCENE_FIELDS(GenerateRandomCars, cars, myCar)
SCENE_FIELDS(RandomObjectEnabler, ObjectList)
SCENE_FIELDS(TowardsCam)
SCENE_FIELDS(GhostCarEffect, settings)
SCENE_FIELDS(WeatherParticles, myParticleType)
SCENE_FIELDS(RandomStateSpeed, reverse)
SCENE_FIELDS(ForkliftBehaviour)

void LightFlashing::OnStart()
{
    light = Get<Light>();
    glow = mGlow ? mGlow->Get<MeshRenderer>() : nullptr;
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
    light->color.a = 0.5f + InverseLerp(min, max, light->intensity) / 2; // its halo and its beam
    for (int i = 0; glow && i < glow->MaterialCount(); ++i) glow->OwnMaterial(i).color.a = light->color.a;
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

void GhostCarEffect::OnCreate()
{
    for (MeshRenderer* mesh : Owner().GetAllInChildren<MeshRenderer>()) meshes.push_back(mesh);
}

void GhostCarEffect::OnFrame()
{
    if (!isGhosting) return;
    for (const auto& mesh : meshes)
        if (mesh) requestFade(*mesh, settings);
}

void GhostCarEffect::OnTriggerEnter(Collider& other) { isGhosting |= IsPlayerCar(other); }
void GhostCarEffect::OnTriggerExit(Collider& other) { isGhosting &= !IsPlayerCar(other); }

void WeatherParticles::OnFrame()
{
    constexpr float Rain = -0.4f, Snow = 5; // metres above the car
    if (const Object* car = PlayerCar())
        Owner().SetPosition(car->Position() + Up * (myParticleType == particlesTypes::snow ? Snow : Rain));
}

void RandomStateSpeed::OnCreate() { Get<Animator>()->entered.Add(this, &RandomStateSpeed::Pace); }

void RandomStateSpeed::Pace(const std::string&)
{
    if (drive::IsRace()) return;
    std::vector<const Object*> group;
    if (const Object* parent = Owner().Parent())
        for (const Object* beside : parent->Children())
            if (beside->Get<RandomStateSpeed>()) group.push_back(beside);
    const auto count = static_cast<float>(group.size());
    const auto before = static_cast<float>(std::ranges::find(group, &Owner()) - group.begin());
    const float place = (reverse ? count - 1 - before : before) + 1;
    const bool areMany = group.size() > 1 && KRVGameConstants::chapterMode == ChapterMode::Career;
    Get<Animator>()->speed = areMany ? Clamp01(place / count + 0.5f) : 1;
}

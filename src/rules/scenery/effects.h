// What dresses a level: lamps that flicker, things that are there by chance, boards that face the camera.
#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "vehicle/cameras/auto_transparent.h"

// On a light.
class LightFlashing : public Component
{
    COMPONENT(LightFlashing)

public:
    float time = 0.2f; // seconds between two changes
    float min = 0.5f, max = 5;
    bool useSmooth = false; // changes all the time instead
    float smoothTime = 10;  // then: how fast, a second
    Ref<Object> mGlow;      // something see-through that is denser the brighter the lamp; may be none

    void OneLightChange();

private:
    void OnStart() override;
    void OnFrame() override;
    Routine Flicker();

    Ref<Light> light;
    Ref<MeshRenderer> glow;
};

// A place to park: another car stands there in every drive.
class GenerateRandomCars : public Component
{
    COMPONENT(GenerateRandomCars)

public:
    std::vector<Ref<Object>> cars; // templates; none: those of the ParkedCarsContainer
    Ref<Object> myCar;             // stands for it in the scene; without one the place stays empty

private:
    void OnStart() override;
};

// Each is there with the same chance, by itself: so it may be none, or all.
class RandomObjectEnabler : public Component
{
    COMPONENT(RandomObjectEnabler)

public:
    std::vector<Ref<Object>> ObjectList;

private:
    void OnStart() override;
};

// A board that looks at the camera. Its first child hides while the player's car is in its zone.
class TowardsCam : public Component
{
    COMPONENT(TowardsCam)

private:
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override { Show(other, false); }
    void OnTriggerExit(Collider& other) override { Show(other, true); }
    void Show(const Collider& other, bool on) const;
};

// A thing that the player's car drives through, and which is see-through meanwhile.
class GhostCarEffect : public Component
{
    COMPONENT(GhostCarEffect)

public:
    FadeSettings settings;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    std::vector<Ref<MeshRenderer>> meshes;
    bool isGhosting = false;
};

// Goes with the player's car, with the snow or the rain that stands below it.
class WeatherParticles : public Component
{
    COMPONENT(WeatherParticles)

public:
    enum class particlesTypes { rain, snow };
    particlesTypes myParticleType = particlesTypes::rain;

private:
    void OnFrame() override;
};

// On one of a group of passengers: the first one is slower, and so not all move alike.
class RandomStateSpeed : public Component
{
    COMPONENT(RandomStateSpeed)

public:
    bool reverse = false; // the last one does

private:
    void OnCreate() override;
    void Pace(const std::string& state);
};

// Marks a forklift. Whatever it does, an animator lets it do.
class ForkliftBehaviour : public Component
{
    COMPONENT(ForkliftBehaviour)
};

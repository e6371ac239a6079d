// Judges, everywhere in the city, whether the player's car drives into something: a wall, a lamp post, another car. Standing,
// or being hit by a car that had to wait, is not wrong.
#pragma once

#include "engine/core/component.h"
#include "engine/physics/collider.h"

class Crashes : public Component
{
    COMPONENT(Crashes)

private:
    void OnCreate() override;
    void OnFixedStep() override;
    void Judge(const Collision& collision);
    static bool HadToWait(const Object& other, const Object& car);

    Vector3 velocity{0};    // of the player's car, before a crash
    Ref<Object> last;       // that the player has driven into
    double lastTime = -100; // and when
    double pushedAt = -100; // when another car has last driven into the player's
};

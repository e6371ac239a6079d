// Judges, everywhere in the city, whoever drives into something: a wall, a lamp post, another car. Who stands, or is hit by
// somebody who had to wait, has done nothing wrong.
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
    Ref<Object> last;       // into what he has driven
    double lastTime = -100; // and when
    double pushedAt = -100; // when somebody has last driven into him
};

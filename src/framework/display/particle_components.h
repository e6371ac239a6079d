// Particles that come when they are called for, and go when they are over.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

namespace framework
{

// For the events of buttons and animations.
class ParticlePlayer : public Component
{
    COMPONENT(ParticlePlayer)

public:
    Ref<Object> ParticleSystem; // a template with an emitter

    // At the place of the component, for as long as a particle lives.
    void CreateParticleSystem();
};

// On the object of an emitter.
class AutoDestructWhenParticleSystemFinished : public Component
{
    COMPONENT(AutoDestructWhenParticleSystemFinished)

public:
    bool OnlyDeactivate = false;
    Ref<Object> GameObjectToDestruct; // none: its own

private:
    void OnEnable() override { StartRoutine(WaitForTheEnd()); }
    Routine WaitForTheEnd();
};

}

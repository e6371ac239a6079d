#include "framework/display/particle_components.h"

#include "engine/core/field_types.h"
#include "engine/render/particle_emitter.h"

namespace framework
{

SCENE_FIELDS(ParticlePlayer, ParticleSystem)
SCENE_NEEDS(ParticlePlayer, ParticleSystem)
SCENE_OPERATIONS(ParticlePlayer, CreateParticleSystem)
SCENE_FIELDS(AutoDestructWhenParticleSystemFinished, OnlyDeactivate, GameObjectToDestruct)

void ParticlePlayer::CreateParticleSystem()
{
    if (!ParticleSystem) return;
    Object& made = Instantiate(*ParticleSystem, Owner().Position(), {1, 0, 0, 0});
    const auto* emitter = made.Get<ParticleEmitter>();
    DestroyLater(&made, emitter ? emitter->life.high : 0);
}

Routine AutoDestructWhenParticleSystemFinished::WaitForTheEnd()
{
    constexpr float CheckInterval = 0.5f; // seconds
    const Ref<ParticleEmitter> emitter = Get<ParticleEmitter>();
    do co_await Seconds(CheckInterval);
    while (emitter && emitter->IsAlive());
    Object& target = GameObjectToDestruct ? *GameObjectToDestruct : Owner();
    OnlyDeactivate ? target.SetActive(false) : Destroy(&target);
}

}

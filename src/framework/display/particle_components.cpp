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
    engine::Object& made = engine::Instantiate(*ParticleSystem, Owner().Position(), {1, 0, 0, 0});
    const auto* emitter = made.Get<engine::ParticleEmitter>();
    engine::DestroyLater(&made, emitter ? emitter->life.high : 0);
}

engine::Routine AutoDestructWhenParticleSystemFinished::WaitForTheEnd()
{
    constexpr float CheckInterval = 0.5f; // seconds
    const engine::Ref<engine::ParticleEmitter> emitter = Get<engine::ParticleEmitter>();
    do
        co_await engine::Seconds(CheckInterval);
    while (emitter && emitter->IsAlive());
    engine::Object& target = GameObjectToDestruct ? *GameObjectToDestruct : Owner();
    OnlyDeactivate ? target.SetActive(false) : engine::Destroy(&target);
}

}

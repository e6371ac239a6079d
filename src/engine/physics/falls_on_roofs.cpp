/*
 * Casts a ray for each particle of age 0, and once for all of them: a falling one lives until the
 * hit, a rising one ends at once if something is overhead.
 */
#include "engine/physics/falls_on_roofs.h"

#include "engine/core/field_types.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_emitter.h"

namespace engine
{

SCENE_FIELDS(FallsOnRoofs)
SCENE_NEEDS_BESIDE(FallsOnRoofs, ParticleEmitter)

void FallsOnRoofs::OnLateFrame()
{
    constexpr float Highest = 12; // metres from the ground to a roof
    const bool all = !std::exchange(hasBegun, true);
    auto* emitter = Get<ParticleEmitter>();
    if (!emitter) return;
    for (Particle& one : emitter->Particles())
    {
        if (one.age > 0 && !all) continue;
        const float speed = glm::length(one.velocity);
        const bool splashes = one.velocity.y > 0;
        const Ray way{one.position, splashes ? Up : one.velocity / speed};
        const auto hit = physics::Raycast(way, splashes ? Highest : speed * (one.life - one.age));
        if (hit && splashes) one.age = one.life;
        // At speed 10 and age 0, a hit after 15 metres makes the life 1.5.
        if (hit && !splashes) one.life = one.age + hit->distance / speed;
    }
}

}

#include "engine/physics/collider.h"
#include "engine/physics/falls_on_roofs.h"
#include "engine/render/particle_emitter.h"
#include "support/engine_test.h"

TEST_F(EngineTest, RainFallsOnRoofsAndNotThroughThem)
{
    auto& roof = CreateObject("Roof").Add<BoxCollider>();
    roof.size = {10, 0.5f, 40};
    roof.Owner().SetPosition({5, 5, 0}); // over the right half
    const auto emit = [](const char* name, float height, float pitch, Between speed) -> ParticleEmitter& {
        Object& object = CreateObject(name);
        object.SetPlace({0, height, 0}, FromEuler({pitch, 0, 0}));
        auto& emitter = object.Add<ParticleEmitter>();
        emitter.area = {18, 18, 0};
        emitter.speed = speed;
        emitter.rate = 300;
        object.Add<FallsOnRoofs>();
        return emitter;
    };
    ParticleEmitter &rain = emit("Rain", 14, 90, 18), &splashes = emit("Splashes", 0, -90, 1);
    for (int i = 0; i < 90; ++i)
    {
        Frames(1);
        int dry = 0, wet = 0;
        for (ParticleEmitter* each : {&rain, &splashes})
            for (const Particle& one : each->Particles())
                if (one.age > 0 && one.age < one.life && one.position.y < 4.5f) ++(one.position.x > 0.1f ? dry : wet);
        EXPECT_EQ(dry, 0);
        if (i > 60)
        {
            EXPECT_GT(wet, 100);
        }
    }
}

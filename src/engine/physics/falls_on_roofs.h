// Beside a ParticleEmitter: rain or snow ends on the first thing that it meets, and nothing splashes below a roof.
#pragma once

#include "engine/core/component.h"

namespace engine
{

class FallsOnRoofs : public Component
{
    COMPONENT(FallsOnRoofs)

private:
    void OnLateFrame() override;

    bool hasBegun = false; // an emitter that begins warm has old particles then
};

}

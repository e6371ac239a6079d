// The sound of a button or a switch, at the player's volume of effects.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/component.h"

namespace framework
{

class TapSound : public engine::Component
{
    COMPONENT(TapSound)

public:
    engine::Ref<engine::Sound> clip;

private:
    void OnPointerClick(const engine::Pointer&) override;
};

}

// The sound of a button or a switch, at the player's volume of effects.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/component.h"

namespace framework
{

class TapSound : public Component
{
    COMPONENT(TapSound)

public:
    Ref<Sound> clip;

private:
    void OnPointerClick(const Pointer&) override;
};

}

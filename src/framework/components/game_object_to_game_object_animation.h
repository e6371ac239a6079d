// How one object takes the place of another. Scenes may ask for a transition, but both ways swap at once.
#pragma once

#include "engine/core/object.h"

namespace framework
{

struct GameObjectToGameObjectAnimation
{
    enum class AnimationModeType { Immediate, Animated };
    enum class TransitionOrderType { OutIn, Parallel };
    AnimationModeType AnimationMode = AnimationModeType::Immediate;
    TransitionOrderType TransitionOrder = TransitionOrderType::OutIn;

    // Hides one and shows the other; each may be none.
    static void SwapImmediately(Object* from, Object* to);
};

}

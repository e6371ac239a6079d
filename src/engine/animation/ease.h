// Easing: how a value gets from one keyframe to the next.
#pragma once

namespace engine
{

enum class Ease {
    Linear,
    In,  // slow at the beginning
    Out, // slow at the end
    InOut,
    Back,   // goes a little too far and comes back
    Bounce, // drops onto the end and jumps there
    Hold,   // stays, and is there at the end
};

// The share of the way that is done after a share of the time; both 0..1, Back goes beyond.
float Eased(Ease ease, float time);

}

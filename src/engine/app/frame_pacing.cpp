#include "engine/app/frame_pacing.h"

#include <cmath>

namespace engine
{

float FramePacing::Frame(float measured)
{
    constexpr float Share = 0.1f; // of a difference that counts at once
    left += measured;
    const bool isOwnPace = std::abs(measured - usual) > usual / 2; // a hitch, or the game has become slower or faster
    usual = isOwnPace ? measured : usual + (measured - usual) * Share;
    const float told = isOwnPace ? left : usual + (left - usual) * Share;
    left -= told;
    return told;
}

}

#include "engine/animation/ease.h"

#include "engine/core/math.h"

namespace engine
{

namespace
{

// A ball that falls onto 1 and jumps three times. Each part is a parabola around its middle.
float Bounced(float time)
{
    struct Part
    {
        float end, middle, height; // in time; how close to the ground it stays
    };
    for (const Part& part : {Part{4 / 11.0f, 0, 0}, {8 / 11.0f, 6 / 11.0f, 0.75f}, {10 / 11.0f, 9 / 11.0f, 0.9375f}})
        if (time <= part.end) return part.height + std::pow((time - part.middle) * 11 / 4, 2.0f);
    return 0.984375f + std::pow((time - 10.5f / 11) * 11 / 4, 2.0f);
}

}

float Eased(Ease ease, float time)
{
    const float left = 1 - time;
    switch (ease)
    {
    case Ease::Linear: return time;
    case Ease::In: return time * time;
    case Ease::Out: return 1 - left * left;
    case Ease::InOut: return time * time * (3 - 2 * time);
    case Ease::Back: return 1 - left * left * (left - 1.7f * time);
    case Ease::Bounce: return Bounced(time);
    case Ease::Hold: return time < 1 ? 0 : 1;
    }
    return time;
}

}

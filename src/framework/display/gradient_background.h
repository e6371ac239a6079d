// Fills what stands behind everything that a camera sees with a blend of colours, from its lower to its upper
// edge. Changes of the fields show at once. Fog lies before it: a scene that shows it has none (Daylight).
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

namespace framework
{

// On the object of a camera.
class GradientBackground : public Component
{
    COMPONENT(GradientBackground)

public:
    Color TopColor{0, 0, 1, 1}, BottomColor;
    float NormalisedTop = 1,
          NormalisedBottom = 0; // where the colours are pure: 0 the lower edge, 1 the upper
    int GradientLayer = 7;      // other cameras see it, too, if they show this layer

private:
    void OnCreate() override;
    void OnLateFrame() override;
};

class GradientBackgroundSplitMiddle : public Component
{
    COMPONENT(GradientBackgroundSplitMiddle)

public:
    Color TopColor{0, 0, 1, 1}, MiddleColor, BottomColor{0, 0, 1, 1};
    float NormalisedTop = 1, NormalisedMiddle = 0.5f, NormalisedBottom = 0;
    int GradientLayer = 7;

private:
    void OnCreate() override;
    void OnLateFrame() override;
};

}

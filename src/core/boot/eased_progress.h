// A progress bar with its percentage, which eases towards a target and never jumps.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class EasedProgress
{
public:
    // pace: the share of the way to the target that is made in a second.
    EasedProgress(float target, float pace) : target(Clamp01(target)), pace(pace) {}

    float Target() const { return target; }
    void SetTarget(float to) { target = Clamp01(to); }
    void Raise(float by) { SetTarget(target + by); }
    float Shown() const { return shown; }
    bool IsFull() const { return shown >= 1; }

    // Each frame: shows where it is, and moves on. What is as good as full is shown as full.
    void Advance(Image* bar, Text* label);

private:
    float target, pace;
    float eased = 0, shown = 0;
};

// A progress bar with its percentage, which eases towards how much is done. It ends when the work does, and
// not later.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class EasedProgress
{
public:
    void SetDone(float share) { target = std::max(target, Clamp01(share)); } // 0..1; never back
    float Done() const { return target; }
    bool IsFull() const { return target >= 1; }

    void Advance(Image* bar, Text* label); // each frame

private:
    float target = 0, shown = 0;
};

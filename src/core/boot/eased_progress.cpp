#include "core/boot/eased_progress.h"

#include "engine/core/time.h"

void EasedProgress::Advance(Image* bar, Text* label)
{
    constexpr float Pace = 6; // the share of the way that is made in a second
    shown = IsFull() ? 1 : Lerp(shown, target, Clamp01(time::RealDelta() * Pace));
    if (bar) bar->fillAmount = shown;
    if (label) label->SetText(fmt::format("{}%", static_cast<int>(shown * 100)));
}

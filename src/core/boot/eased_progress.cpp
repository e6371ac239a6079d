#include "core/boot/eased_progress.h"

#include "engine/core/time.h"

namespace
{
constexpr float AsGoodAsFull = 0.98f; // easing alone would never arrive
}

void EasedProgress::Advance(Image* bar, Text* label)
{
    shown = eased >= AsGoodAsFull ? 1 : eased;
    eased = Lerp(eased, target, time::Delta() * pace);
    if (bar) bar->fillAmount = shown;
    if (label) label->SetText(fmt::format("{}%", static_cast<int>(shown * 100)));
}

#include "framework/item_display/rolling_number.h"

#include "engine/animation/ease.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"

namespace framework
{

SCENE_FIELDS(RollingNumber, duration, fromZero)
SCENE_OPERATIONS(RollingNumber, RollTo)

void RollingNumber::OnEnable()
{
    if (fromZero) StartRoutine(Roll(0));
}

void RollingNumber::RollTo(int number)
{
    target = number;
    if (!Owner().IsActive()) return;
    StopRoutines();
    StartRoutine(Roll(shown));
}

void RollingNumber::Jump(int number)
{
    StopRoutines();
    target = shown = number;
    Get<Text>()->SetText(number);
}

Routine RollingNumber::Roll(int from)
{
    const double start = time::RealNow();
    for (float done = 0;; co_await NextFrame())
    {
        done = Clamp01(static_cast<float>(time::RealNow() - start) / duration);
        shown = from + static_cast<int>(std::lround(static_cast<float>(target - from) * Eased(Ease::Out, done)));
        Get<Text>()->SetText(shown);
        if (done == 1) co_return;
    }
}

void RollingNumber::Write(Text& text, int number)
{
    if (auto* rolling = text.Owner().Get<RollingNumber>())
        rolling->RollTo(number);
    else
        text.SetText(number);
}

}

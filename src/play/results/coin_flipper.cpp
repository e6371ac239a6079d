#include "play/results/coin_flipper.h"

#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/box.h"
#include "engine/ui/interface.h"

SCENE_FIELDS(CoinFlipper, offer, coin, timer, timerFill, DurationA_Done, TimeOver, A_Shown, B_Shown)
SCENE_NEEDS(CoinFlipper, offer, coin, timer, timerFill)
SCENE_OPERATIONS(CoinFlipper, InitTimer, Stop, Showing_A, Showing_B, TimerDone)

using namespace KRVGameConstants;

namespace
{
Stored<int> currentFlipMode{"currentFlipMode", 0}; // counts the starts: the two ways take turns
}

float CoinFlipper::TotalDuration() const
{
    constexpr float Reading = 5; // seconds
    return Reading + static_cast<float>(flipMode == FlipModes::HOLD ? CoinTimerDuration3X + CoinTimerDuration2X
                                                                    : TotalCoinTimerDuration.Get());
}

void CoinFlipper::InitTimer()
{
    if (!Owner().IsActive()) return;
    currentFlipMode = currentFlipMode + 1;
    flipMode = currentFlipMode % 2 == 1 ? FlipModes::HOLD : FlipModes::LOOP;
    remaining = 0;
    isFlipping = true;
    isDurationADone = isTimerDone = false;
    timerFill->fillAmount = 1;
    timer->SetActive(true);
}

void CoinFlipper::Stop()
{
    isFlipping = false;
    timer->SetActive(false);
    coin->SetEnabled(false);
    coin->Owner().SetLocalScale(Vector3(1));
}

bool CoinFlipper::IsWithinReach() const
{
    const std::vector<Object*> at = ui::ObjectsAt(offer->Get<Box>()->ToScreen(offer->Get<Box>()->Area().Center()));
    return !at.empty() && at.front()->IsChildOf(*offer);
}

void CoinFlipper::OnFrame()
{
    constexpr float AsGoodAsOver = 0.1f;
    if (!isFlipping) return;
    if (!offer->IsActive()) return Stop(); // it was taken before its time began
    if (!IsWithinReach()) return;
    if (remaining <= 0)
    {
        remaining = TotalDuration();
        coin->SetEnabled(true);
    }
    remaining -= time::RealDelta();
    const float after = flipMode == FlipModes::HOLD ? static_cast<float>(CoinTimerDuration2X) : 0;
    timerFill->fillAmount = (remaining - after) / (TotalDuration() - after); // empty as the first phase ends
    if (remaining < AsGoodAsOver)
    {
        Stop();
        TimeOver();
    }
    else if (flipMode == FlipModes::HOLD && remaining <= static_cast<float>(CoinTimerDuration2X) &&
             !std::exchange(isDurationADone, true))
        DurationA_Done();
}

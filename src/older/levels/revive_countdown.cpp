/*
 * Shows the seconds left of a revive offer as a number and a ring, and mutes the effects while it
 * is enabled.
 */
#include "older/levels/revive_countdown.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "play/level/end_level_event.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "vehicle/drive/level_sound.h"

SCENE_FIELDS(RevivePopUp, ReviveDuration, CounterText, RingFill)
SCENE_NEEDS(RevivePopUp, CounterText, RingFill)

void RevivePopUp::OnEnable()
{
    startTime = time::RealNow();
    isCounting = true;
    KRVFirebaseEventsManager::RevivePopupShown("shown", LossReason());
    KRVAdHelper::ToggleBanner(false);
    level_sound::muteEffects(true);
}

void RevivePopUp::OnDisable() { level_sound::muteEffects(false); }

void RevivePopUp::OnFrame()
{
    if (!isCounting) return;
    // Rounded up: of 5 seconds, 3.8 left show as 4, with the ring at 0.2. It moves in whole
    // seconds too.
    const int left = std::max(static_cast<int>(std::ceil(startTime + ReviveDuration - time::RealNow())), 0);
    CounterText->SetText(left);
    // At least 1, so that a duration of 0 does not divide by zero.
    RingFill->fillAmount = 1 - static_cast<float>(left) / static_cast<float>(std::max(ReviveDuration, 1));
    isCounting = left > 0;
}

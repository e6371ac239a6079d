#include "play/level/end_level_event.h"

#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;

EndLevelEvent::EndLevelEvent() : event(KRVFirebaseEventsManager::LevelEvent("end_level")) {}

EndLevelEvent& EndLevelEvent::TestDrive()
{
    if (!isTestDriving) return *this;
    const auto record = CarDynamicData::Find(CurrentCar);
    event.With("type", "test_drive")
        .With("item_name", CurrentCar.Get())
        .With("item_no", record ? record->CarNumbInGarage : 0)
        .With("item_category", CurrentCarCategory.Get());
    return *this;
}

EndLevelEvent& EndLevelEvent::Revives()
{
    if (reviveVideoWatched < 1) return *this;
    const auto driven = std::chrono::duration_cast<std::chrono::seconds>(time::Date() - levelStartTime);
    event.With("level_time", static_cast<int>(driven.count())).With("revive_video_watched", reviveVideoWatched);
    return *this;
}

EndLevelEvent& EndLevelEvent::Customisation()
{
    event.WithAny("decal_no", AppliedDecalNumber)
        .WithAny("neonlight_no", AppliedNeonNumber)
        .WithAny("rim_no", AppliedRimNumber)
        .WithAny("spoiler_no", AppliedSpoilerNumber)
        .With("color_no", AppliedColorNumber);
    return *this;
}

EndLevelEvent& EndLevelEvent::Balances()
{
    event.With("closing_coin_balance", ScoreManager::GetCoinBalance())
        .With("closing_bp_balance", ScoreManager::GetBluePrintsBalance())
        .With("closing_key_balance", ScoreManager::GetKeysBalance());
    return *this;
}

EndLevelEvent& EndLevelEvent::Controls()
{
    event.With("controls", text::ToLower(EnumName(CurrentControlType.Get())));
    return *this;
}

void EndLevelEvent::Send(const std::string& endReason) { event.With("end_reason", endReason).Send(); }

void CountAbandonedLevel(const std::string& endReason)
{
    EndLevelEvent().TestDrive().Revives().Customisation().Balances().Controls().Send(endReason);
}

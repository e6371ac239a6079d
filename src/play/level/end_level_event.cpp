#include "play/level/end_level_event.h"

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;

namespace
{
int SecondsDriven() { return static_cast<int>(time::Now() - levelStartTime); }
}

EndLevelEvent::EndLevelEvent() : event(KRVFirebaseEventsManager::LevelEvent("end_level")) {}

EndLevelEvent& EndLevelEvent::With(std::string parameter, platform::AnalyticsValue value)
{
    event.With(std::move(parameter), std::move(value));
    return *this;
}

EndLevelEvent& EndLevelEvent::TestDrive(const std::string& source)
{
    if (!isTestDriving) return *this;
    const auto record = CarDynamicData::Find(CurrentCar);
    event.With("type", "test_drive")
        .WithAny("test_drive_source", source)
        .With("item_name", CurrentCar.Get())
        .With("item_no", record ? record->CarNumbInGarage : 0)
        .With("item_category", CurrentCarCategory.Get());
    return *this;
}

EndLevelEvent& EndLevelEvent::Result(const std::string& endReason, int coins)
{
    event.With("closing_coin_balance", ScoreManager::GetCoinBalance())
        .With("end_reason", endReason)
        .With("coin_earned", coins);
    return *this;
}

EndLevelEvent& EndLevelEvent::Progress()
{
    event.With("closing_xp_balance", static_cast<float>(totalXPCount) + previousXPFloat)
        .With("closing_bp_balance", ScoreManager::GetBluePrintsBalance())
        .With("closing_key_balance", ScoreManager::GetKeysBalance())
        .With("xp_earned", driveResult.XPEarned)
        .With("coin_deducted", driveResult.totallevelCoinsDeducted)
        .With("stars", driveResult.currentStarCount)
        .With("level_time", SecondsDriven());
    return *this;
}

EndLevelEvent& EndLevelEvent::Revives()
{
    if (driveResult.reviveVideoWatched < 1) return *this;
    return With("level_time", SecondsDriven()).With("revive_video_watched", driveResult.reviveVideoWatched);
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

const char* LossReason()
{
    if (driveResult.gameOverByPedestrian) return "lose_by_pedestrian";
    return driveResult.losebyTime ? "lose_by_time" : "lose_by_health";
}

void CountAbandonedLevel(const std::string& endReason)
{
    EndLevelEvent().TestDrive().Revives().Customisation().Balances().Controls().Send(endReason);
}

void CountAbandonedRide(const std::string& reason)
{
    if (const auto ride = KRVFirebaseEventsManager::CurrentMission())
        KRVFirebaseEventsManager::RideEvent("abandon_level_mission", *ride).With("abandon_reason", reason).Send();
}

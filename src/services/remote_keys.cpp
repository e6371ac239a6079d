#include "services/remote_keys.h"

#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "engine/core/assets.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"
#include "platform/remote_values.h"

#include <stdexcept>

using namespace KRVGameConstants;
using platform::RemoteValues;

namespace
{

struct RemoteKey
{
    std::string_view key;
    std::function<void(std::string_view key)> take;
    bool onlineOnly = false;
};

template <class T>
T Read(std::string_view key)
{
    if constexpr (std::is_same_v<T, int>)
        return static_cast<int>(RemoteValues().Int(key));
    else if constexpr (std::is_same_v<T, float>)
        return static_cast<float>(RemoteValues().Float(key));
    else
        return RemoteValues().Text(key);
}

// Into a stored property or a plain variable, as its type says.
template <class To>
RemoteKey Into(std::string_view key, To& to, bool onlineOnly = false)
{
    return {key,
            [&to](std::string_view key) {
                if constexpr (requires { to.Get(); })
                    to = Read<std::decay_t<decltype(to.Get())>>(key);
                else
                    to = Read<To>(key);
            },
            onlineOnly};
}

void Tell(Tracked* target, std::string_view operation, const Value& value, std::string_view what)
{
    if (!target || !CallOperation(*target, operation, value))
        throw std::runtime_error(fmt::format("\"{}\" is not there, or has no {}", what, operation));
}

// To a data asset of a room above, whose operation takes the number or the text.
template <class T>
RemoteKey ToAsset(std::string_view key, std::string_view asset, std::string_view operation)
{
    return {key,
            [=](std::string_view key) { Tell(resources::Load<DataAsset>(asset), operation, Read<T>(key), asset); }};
}

// A game without chapters has nothing to unlock.
GameItem* FreeDriveChapter()
{
    const auto game = GameManager::Instance();
    const int number = static_cast<int>(ChapterMode::FreeDrive) + 1;
    return game && game->Worlds ? game->Worlds->GetItem(number) : nullptr;
}

const std::vector<RemoteKey>& Table()
{
    static const std::vector<RemoteKey> table{
        {"DefaultCoins_balance",
         [](std::string_view key) {
             AdditionalGiveAwayCoins = std::max(AdditionalGiveAwayCoins.Get(), Read<int>(key));
         }},
        {"asset_bundle_url",
         [](std::string_view key) {
             if (const std::string address = Read<std::string>(key); !address.empty()) AssetBundleURL = address;
         },
         true},
        Into("ingame_multi_promo", Ingame_multi_promo),
        Into("more_games", More_games),
        Into("DefaultBP_balance", DefaultBPBalance),
        Into("DefaultKeys_balance", DefaultKeyBalance),
        Into("interstitial_timer", InterstitialTimer_Default),
        Into("interstitial_timer_FTUE", InterstitialTimer_FTUE),
        Into("latest_version", LatestAppVersion),
        {"reward_interval", [](std::string_view key) { RewardInterval = Read<float>(key) / 3600; }}, // seconds to hours
        Into("pogo_frequency", PogoFrequency),
        {"UnlockFreeDrive_coins",
         [](std::string_view key) {
             const int coins = Read<int>(key);
             if (GameItem* chapter = FreeDriveChapter()) chapter->ValueToUnlock = coins;
             ChapterUnlockCoins(ChapterMode::FreeDrive) = coins;
         }},
        {"UnlockFreeDrive_XP", [](std::string_view key) { ChapterUnlockXP(ChapterMode::FreeDrive) = Read<int>(key); }},
        Into("vip_bp_probability", Vip_bp_Probability),
        Into("vip_keys_probability", Vip_keys_Probability),
        {"vip_coins_probability",
         [](std::string_view key) { Vip_coins_Probability = static_cast<float>(Read<int>(key)); }},
        Into("vip_car_probability", Vip_car_Probability),
        Into("free_bp_probability", Free_bp_Probability),
        Into("free_keys_probability", Free_keys_Probability),
        Into("free_coins_probability", Free_coins_Probability),
        Into("vip_crate_video_count", VIP_Video_Count),
        Into("free_crate_video_count", Free_Video_Count),
        Into("ingame_banner", IsInGameBanner),
        Into("ingame_banner_night", IsInGameBannerNight),
        Into("ingame_banner_multiplayer", IsInGameBannerMultiplayer),
        Into("IsInterstitialOn", isInterstitialOn),
        Into("isInterstitialDynamic", isDynamicInterstitialTimer),
        Into("percent_2_star", percent2_Star),
        Into("percent_3_star", percent3_Star),
        Into("assetbundle_download_car_count", AssetBundleDownloadCarCount),
        Into("is_ingame_doubledamage_on", IsInGameDoubleDamageOn),
        Into("free_drive_unlock_video_count", FreeDriveUnlockVideoCount),
        Into("grace_plays", Grace_plays),
        Into("unlock_on_retries", DynamicRetryCount),
        Into("free_drive_star_respawn_time", starRespawnTime),
        Into("free_drive_star_self_destruct_time", starSelfDestructTime),
        Into("free_drive_coins", FreeDriveCoinValue),
        Into("freedrive_start_coins", freeDriveStartCoins),
        Into("freedrive_end_coins", freeDriveEndCoins),
        {"interim_screen_upsell_order",
         [](std::string_view key) {
             InterimScreenAnalyticsUpsellOrder = text::Split(Read<std::string>(key), ',');
             GetInterimScreenAnalyticsUpsellOrder = InterimScreenAnalyticsUpsellOrder;
         }},
        Into("show_gifts_on_interim", ShowFreeGiftOnInterim),
        Into("show_gifts_on_game_over", ShowFreeGiftOnGameOver),
        Into("unlocking_car_unlock_colors", isUnlockingCarUnlockColors),
        Into("roadsign_points", RoadSignsPoints),
        Into("traffic_signal_points", TrafficSignalPoints),
        Into("seatbelt_points", SeatBeltPoints),
        Into("health_point", HealthPoint),
        ToAsset<int>("racemode_1_entry_coins", "RaceMode/RaceMode_1", "SetCoinsRequired"),
        ToAsset<int>("racemode_1_entry_ads", "RaceMode/RaceMode_1", "SetVideoCountRequired"),
        ToAsset<int>("racemode_1_prize_coins", "RaceMode/RaceMode_1", "SetPrizeValue"),
        ToAsset<int>("racemode_2_entry_coins", "RaceMode/RaceMode_2", "SetCoinsRequired"),
        ToAsset<int>("racemode_2_entry_ads", "RaceMode/RaceMode_2", "SetVideoCountRequired"),
        ToAsset<int>("racemode_2_prize_coins", "RaceMode/RaceMode_2", "SetPrizeValue"),
        Into("open_world_return_time_interval", OpenWorldAvaliabilityInterval),
        Into("open_world_gameplay_interval", OpenWorldGameplayInterval),
        Into("open_world_coins_to_play", CoinsToPlayOpenWord),
        Into("open_world_videos_to_play", VideosToPlayOpenWord),
        Into("open_world_gameplay_count_limit", OpenworldGamePlayCountLimit),
        Into("att_session_count", ATTSessionCount),
        {"unlock_freedrive_level_no",
         [](std::string_view key) {
             const int level = Read<int>(key);
             if (GameItem* chapter = FreeDriveChapter()) CallOperation(*chapter, "SetLevelNumberToUnlock", level);
         }},
        ToAsset<std::string>("rewardvideo_keys_data", "FreeRewardData/FreeReward_KEYS", "Initialise"),
        ToAsset<std::string>("rewardvideo_blueprints_data", "FreeRewardData/FreeReward_BLUEPRINTS", "Initialise"),
        Into("total_coin_timer_duration", TotalCoinTimerDuration),
        Into("coin_timer_duration_3x", CoinTimerDuration3X),
        Into("coin_timer_duration_2x", CoinTimerDuration2X),
        Into("pogo_start_level", PogoStartLevel),
        Into("car_dynamic_data", CarsDynamicData, true),
        Into("is_testdrive_visible_in_garage", isTestDriveVisibleInGarage),
        Into("test_drive_level_balance", TestDriveLevelBalance),
        ToAsset<std::string>("groups_keys_reward_data", "FreeRewardData/KeysRewardData", "Initialise"),
        Into("loc_assets", SpecialOfferVariables::LocalisationAssetData),
        Into("openworld_entry_data", OpenWorldVariables::OpenWorldUnlockData, true),
        Into("open_world_interstitial_time", OpenWorldVariables::OpenWorldInterstitialTimer),
        Into("open_world_interstitial_reward", OpenWorldVariables::OpenWorldInterstitialRewardAmount),
        Into("freedrive_force_unlock", OpenWorldVariables::Force_Unlock),
        Into("challenge_unlock_video_count", VideosToUnlockChallengeLevel),
        Into("scratch_card_availability_timer", ScratchCardVariables::ScratchCardAvalableInterval),
        Into("bp_unlock_scratch_card_count", ScratchCardVariables::BluprintsToUnlockScratch),
        Into("keys_unlock_scratch_card_count", ScratchCardVariables::KeysToUnlockScratch),
        Into("scratch_card_reward_data", ScratchCardVariables::ScratchCardRewardData),
        Into("star_one_score", Star_one_score),
        Into("star_two_score", Star_two_score),
        Into("star_three_score", Star_three_score),
        Into("challenge_win_amount", Challenge_Win_Amount),
        // The multiplier of this fare is the one fetched before.
        {"passenger_missions_fare",
         [](std::string_view key) { MissionVariables::SetActualFareAmount(Read<int>(key)); }},
        Into("passenger_missions_deduction", MissionVariables::DeductAmount),
        Into("passenger_fare_multiplier", MissionVariables::FareMultiplier),
    };
    return table;
}

}

void TakeRemoteValues()
{
    const bool isOnline = net::IsOnline();
    for (const RemoteKey& row : Table()) try
        {
            if (isOnline || !row.onlineOnly) row.take(row.key);
        }
        catch (const std::exception& error)
        {
            log::Error("Remote Config Error: {}", error.what()); // this one keeps its value, the others are read
        }
}

std::vector<std::string_view> RemoteKeys()
{
    std::vector<std::string_view> keys;
    for (const RemoteKey& row : Table()) keys.push_back(row.key);
    return keys;
}

// The numbers that balance the game. Each holds its default until a value for it has been fetched, and keeps that.
// 1 stands for yes where a number answers a question.
#pragma once

#include "engine/storage/stored.h"

namespace KRVGameConstants
{

// ---- Adverts

inline Stored<int> isInterstitialOn{"isInterstitialOn", 1};
int InterstitialTimer(); // seconds between two interstitials, for the selected level
inline Stored<int> InterstitialTimer_Default{"InterstitialTimer", 60};
inline Stored<int> InterstitialTimer_FTUE{"InterstitialTimer_FTUE", 10}; // in the first levels
inline Stored<int> isDynamicInterstitialTimer{"isDynamicInterstitialTimer", 1};
int IsInGameBannerOn(); // in what is played now
inline Stored<int> IsInGameBanner{"IsInGameBanner", 1};
inline Stored<int> IsInGameBannerNight{"IsInGameBannerNight", 0};
inline Stored<int> IsInGameBannerMultiplayer{"IsInGameBannerMultiplayer", 0};
inline Stored<int> PogoFrequency{"PogoFrequency", 2000}; // every how many plays a promotion shows; 0: never
inline Stored<int> PogoStartLevel{"PogoStartLevel", 2};
inline Stored<float> LatestAppVersion{"LatestAppVersion", 3.7f};

// ---- Rewards and crates

inline Stored<int> AdditionalGiveAwayCoins{"AdditionalGiveAwayCoins", 300}; // for a new player
inline Stored<float> RewardInterval{"RewardInterval", 15.0f};               // hours
// Weights of what is in a crate.
inline Stored<float> Vip_bp_Probability{"Vip_bp_Probability", 40.0f, Saves::Later};
inline Stored<float> Vip_keys_Probability{"Vip_keys_Probability", 17.0f, Saves::Later};
inline Stored<float> Vip_coins_Probability{"Vip_coins_Probability", 40.0f, Saves::Later};
inline Stored<float> Vip_car_Probability{"Vip_car_Probability", 3.0f, Saves::Later};
inline Stored<float> Free_bp_Probability{"Free_bp_Probability", 30.0f, Saves::Later};
inline Stored<float> Free_keys_Probability{"Free_keys_Probability", 10.0f, Saves::Later};
inline Stored<float> Free_coins_Probability{"Free_coins_Probability", 60.0f, Saves::Later};
// Videos that open a crate.
inline Stored<int> VIP_Video_Count{"VIP_Video_Count", 3, Saves::Later};
inline Stored<int> Free_Video_Count{"Free_Video_Count", 1, Saves::Later};
inline Stored<int> ShowFreeGiftOnInterim{"ShowFreeGiftOnInterim", 0};
inline Stored<int> ShowFreeGiftOnGameOver{"ShowFreeGiftOnGameOver", 0};
// Seconds of the multiplier at the end of a level: in all, tripling, doubling.
inline Stored<int> TotalCoinTimerDuration{"TotalCoinTimerDuration", 6};
inline Stored<int> CoinTimerDuration3X{"CoinTimerDuration3X", 3};
inline Stored<int> CoinTimerDuration2X{"CoinTimerDuration2X", 3};

// ---- Results

inline Stored<int> percent2_Star{"percent2", 40}; // no longer asked for: each mistake costs a star
inline Stored<int> percent3_Star{"percent3", 60};
inline Stored<int> Star_one_score{"Star_one_score", 50}; // coins
inline Stored<int> Star_two_score{"Star_two_score", 100};
inline Stored<int> Star_three_score{"Star_three_score", 250};
inline Stored<int> Challenge_Win_Amount{"Challenge_Win_Amount", 300};
// Points in a race.
inline Stored<int> RoadSignsPoints{"RoadSignsPoints", 1};
inline Stored<int> TrafficSignalPoints{"TrafficSignalPoints", 1};
inline Stored<int> SeatBeltPoints{"SeatBeltPoints", 1};
inline Stored<int> HealthPoint{"HealthPoint", 1};
inline Stored<int> IsInGameDoubleDamageOn{"IsInGameDoubleDamageOn", 0};
inline Stored<int> DynamicRetryCount{"DynamicRetryCount", 1, Saves::Later}; // losses that open the next level; -1: none
inline Stored<int> Grace_plays{"Grace_plays", 3};                           // without a connection
inline const ReadOnlyStored<std::string> Grace_plays_message{"Grace_plays_message",
                                                             "Please switch on your internet to continue playing"};

// ---- Free drive

inline Stored<int> FreeDriveUnlockVideoCount{"FreeDriveUnlockVideoCount", 3};
inline Stored<int> CoinsToPlayOpenWord{"CoinsToPlayOpenWord", 2000};
inline Stored<int> VideosToPlayOpenWord{"VideosToPlayOpenWord", 1, Saves::Later};
inline Stored<int> OpenworldGamePlayCountLimit{"OpenworldGamePlayCountLimit", 100000}; // in an interval
inline Stored<float> OpenWorldAvaliabilityInterval{"OpenWorldAvaliabilityInterval", 5.0f};
inline Stored<float> OpenWorldGameplayInterval{"OpenWorldGameplayInterval", 180.0f};
// Stars on the road: seconds, and the coins that one may hold.
inline Stored<int> starRespawnTime{"starRespawnTime", 4};
inline Stored<int> starSelfDestructTime{"starSelfDestructTime", 30};
inline Stored<int> FreeDriveCoinValue{"FreeDriveCoinValue", 5}; // of the last one
inline Stored<int> freeDriveStartCoins{"freeDriveStartCoins", 5};
inline Stored<int> freeDriveEndCoins{"freeDriveEndCoins", 75}; // one less at the most

// ---- Garage

inline Stored<int> AssetBundleDownloadCarCount{"AssetBundleDownloadCarCount", 3}; // at a time
inline Stored<int> isTestDriveVisibleInGarage{"isTestDriveVisibleInGarage", 1};
inline Stored<int> TestDriveLevelBalance{"TestDriveLevelBalance", 1}; // test drives that a car starts with
inline Stored<int> isUnlockingCarUnlockColors{"isUnlockingCarUnlockColors", 0};
inline Stored<std::vector<std::string>> GetInterimScreenAnalyticsUpsellOrder{"GetInterimScreenAnalyticsUpsellOrder",
                                                                             std::vector<std::string>()};

// ---- What is downloaded, and the versions that are here

std::string ContentAddress(std::string_view path); // on the host of assets/settings/services.json
inline const ReadOnlyStored<std::string> CampusLevelDataURL{
    "CampusLevelDataURL",
    [] { return ContentAddress("/dynamic_values/yvb/android/1_4/campus_level_data_android.json"); }};
inline const ReadOnlyStored<std::string> MultiplayerLevelDataURL{
    "MultiplayerLevelDataURL",
    [] { return ContentAddress("/dynamic_values/yvb/android/1_4/multiplayer_level_data_v2.json"); }};
inline Stored<float> dynamicVersionCampus{"dynamicVersionCampus", 0.0f};
inline Stored<float> dynamicVersionMultiplayer{"dynamicVersionMultiplayer", 0.0f};
inline Stored<float> dynamicVersionDynamicCars{"dynamicVersionDynamicCars", 0.0f};
inline Stored<int> RemoteConfigCacheSeconds{"RemoteConfigCacheSeconds", 30};
inline Stored<float> oldAppVersion{"oldAppVersion", 1.6f}; // before the last update

}

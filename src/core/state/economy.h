// Totals of what was earned, spent and watched, the crates, and when the player was asked to rate the game. The balances
// are the wallet's.
#pragma once

#include "core/state/modes.h"
#include "core/state/remote_values.h"
#include "engine/storage/stored.h"

namespace KRVGameConstants
{

inline constexpr const char* KEY_COINBALANCE = "coinbalance";
inline constexpr const char* KEY_BLUEPRINTBALANCE = "blueprintbalance";
inline constexpr const char* KEY_KEYSBALANCE = "keybalance";

inline Stored<int> CoinsEarned{"CoinsEarned", 0, AtLeast(0)};
inline Stored<int> CoinsSpent{"CoinsSpent", 0, AtLeast(0)};
inline Stored<int> CoinsSpentOnCars{"CoinsSpentOnCars", 0, AtLeast(0)};
inline Stored<int> CoinsSpentOnChapter{"CoinsSpentOnChapter", 0, AtLeast(0)};
inline Stored<int> TotalBlueprintsEarned{"TotalBlueprintsEarned", 0, AtLeast(0)};
inline Stored<int> BlueprintsSpent{"BlueprintsSpent", 0, AtLeast(0)};
inline Stored<int> TotalKeysEarned{"TotalKeysEarned", 0, AtLeast(0)};
inline Stored<int> KeysSpent{"KeysSpent", 0, AtLeast(0)};

// Takes what is spent from the earned total. The answer says where it came from: "earned", or "bought" once nothing
// earned was left (of coins "BOUGHT"); "" for a price that is no currency.
std::string IsCurrencyBought(int amt, PriceOptions currency);
std::string IsCoinsBought(int amt);
std::string IsKeysBought(int amt);
std::string IsBlueprintsBought(int amt);

// ---- Coins for keeping the rules. Breaking them costs none.

inline const ReadOnlyStored<int> RoadSignsCoinsReward{"RoadSignsCoinsReward", 20};
inline const ReadOnlyStored<int> BlinkersCoinsReward{"BlinkersCoinsReward", 20};
inline const ReadOnlyStored<int> PutSeatBeltCoinsReward{"PutSeatBeltCoinsReward", 20};
inline const ReadOnlyStored<int> TrafficSignalsCoinsReward{"TrafficSignalsCoinsReward", 20};
inline const ReadOnlyStored<int> EngineStartReward{"EngineStartReward", 20};
inline constexpr int RoadSignsCoinsPenalty = 0, BlinkersCoinsPenalty = 0, PutSeatBeltCoinsPenalty = 0,
                     TrafficSignalsCoinsPenalty = 0;

// ---- Coins of a result

int GetCoinMultiplier();                 // draws one, and keeps it in CurrentCoinMultipler
int GetMultipliedCoinsAmount(int coins); // what a drawn multiplier adds

// ---- Crates and gifts

inline Stored<int> VIP_rewardsCount{"VIP_rewardsCount", 0, Saves::Later}; // earned and not yet opened
inline bool IS_VIP_REWARD_AVAILABLE() { return VIP_rewardsCount > 0; }
inline Stored<bool> IS_VIP_VIDEO_WATCHED{"IS_VIP_VIDEO_WATCHED", false, Saves::Later};
bool IS_FREE_REWARD_AVAILABLE();
// Videos still owed.
inline Stored<int> vip_video_counter{"vip_video_counter", [] { return VIP_Video_Count.Get(); }, Saves::Later};
inline Stored<int> free_video_counter{"free_video_counter", [] { return Free_Video_Count.Get(); }, Saves::Later};
// To drive on in the free drive when the time is up. That of OpenWorldVariables counts the videos for the entry pass.
inline Stored<int> VideosToPlayOpenWordCounter{"VideosToPlayOpenWordCounter",
                                               [] { return std::max(VideosToPlayOpenWord.Get(), 1); }};

// ---- Adverts watched

inline Stored<int> rewardSystemResetVideoCounter{"rewardSystemResetVideoCounter", 0}; // gifts had early
inline Stored<int> NoOFAdsWatched{"NoOFAdsWatched", 0};                               // to revive
inline Stored<int> fb_watched_video{"fb_watched_video", 0};                           // rewarded, started
inline Stored<int> fb_reardedimpression{"fb_reardedimpression", 0};                   // rewarded, paid
inline Stored<int> fb_interstitial_impression{"fb_interstitial_impression", 0};
inline Stored<int> RVInterstitials{"RVInterstitials", 0};
inline Stored<int> TotalVideoAdsWatched{"TotalVideoAdsWatched", 0};
inline Stored<int> TotalRewardedAdsWatched{"TotalRewardedAdsWatched", 0};

inline constexpr const char* KEY_VIDEOLEVELWISEADCOUNT = "VideoLevelWiseAdCount_";
inline constexpr const char* KEY_VIDEOWATCHEDDCOUNT = "VideoWatchedCount_";
inline Stored<int> VideoLevelWiseAdCount(const std::string& chapterPlayed, int level)
{
    return {KEY_VIDEOLEVELWISEADCOUNT + chapterPlayed + std::to_string(level), 0};
}
inline Stored<int> VideoWatchedCount{KEY_VIDEOWATCHEDDCOUNT, 0};

// ---- Asked to rate, told to update

inline Stored<int> AndroidRateUsShownCount{"AndroidRateUsShownCount", 0};
inline Stored<bool> RateUsDone{"RateUsDone", false};
inline Stored<int> RateUsGameWinCounter{"RateUsGameWinCounter", 0};
inline Stored<int> TimesUpdatePopupShown{"TimesUpdatePopupShown", 0};

// By the day since the installation, from 1.
int GetRateUs_StarCountForDay(int day); // results with three stars
void SetRateUs_StarCountForDay(int day, int value);
bool GetRateUs_PopUpShownStatusForDay(int day);
void SetRateUs_PopUpShownStatusForDay(int day, bool value);
void Reset_RateUsFlags(); // asks again, for a new version

}

// Settings that belong to single rooms above, and that the studio can change from afar.
#pragma once

#include "engine/storage/stored.h"

namespace KRVGameConstants
{
// Where cars are downloaded; empty: on the host of assets/settings/services.json, where it names one.
inline Stored<std::string> AssetBundleURL{"asset_bundle_url", "", Saves::Later};
inline Stored<int> ATTSessionCount{"ATTSessionCount", 3, Saves::Later}; // how often to ask about tracking
inline Stored<int> VideosToUnlockChallengeLevel{"v_unlock_challenge", 1};
}

// Free drive.
namespace OpenWorldVariables
{
inline Stored<float> OpenWorldInterstitialTimer{"OpenWorldInterstitialTimer", 1800.0f}; // seconds of a free drive
inline Stored<int> OpenWorldInterstitialRewardAmount{"OpenWorldIRewardAmount", 100};
inline Stored<std::string> OpenWorldUnlockData{"openworld_entry_data", "", Saves::Later}; // JSON
inline Stored<int> Force_Unlock{"Force_Unlock", 0};
// The entry pass: minutes to wait, at first and later on, and what spares the player the wait. 0 coins: they don't.
inline Stored<float> OpenWorldentry_first_timer{"OW_first_time", 30.0f};
inline Stored<float> OpenWorldentry_second_timer{"OW_second_timer", 30.0f};
inline Stored<int> OpenWorldentry_videos_count{"OW_videos_count", 1, AtLeast(1)};
inline Stored<int> OpenWorldentry_coins_count{"OW_coins_count", 0};
// Still owed for the entry pass. KRVGameConstants has one of the same name: it counts those for driving on when the time is up.
inline Stored<int> VideosToPlayOpenWordCounter{"ow_videos_Counter", [] { return OpenWorldentry_videos_count.Get(); }};
inline Stored<bool> IsTimerActive{"FreeDriveInterval_isTimerActive", false}; // the player has to wait
inline bool isMissionActive = false;                                         // a passenger has asked for a ride
}

// Passengers and what they pay.
namespace MissionVariables
{
inline Stored<int> FareMultiplier{"FareMultiplier", 1};
inline Stored<int> ActualFareAmount{"ActualFareAmount", 0};
inline void SetActualFareAmount(int fare) { ActualFareAmount = fare * FareMultiplier; }
inline Stored<int> Fare_Range1{"Fare_Range1", 250}, Fare_Range2{"Fare_Range2", 250}, Fare_Range3{"Fare_Range3", 250};
inline Stored<int> DeductAmount{"DeductAmount", 20}; // for each hit
inline int damageCount = 0;                          // hits of the last ride
}

namespace ScratchCardVariables
{
inline std::string ScratchCardRewardData;                                        // JSON; empty: the packaged table
inline Stored<int> ScratchCardAvalableInterval{"Scratch_Avalable_Interval", 20}; // minutes to a free card
inline Stored<int> KeysToUnlockScratch{"keys_to_Unl_Scratch", 3};
inline Stored<int> BluprintsToUnlockScratch{"bp_to_Unl_Scratch", 4};
}

namespace SpecialOfferVariables
{
inline Stored<std::string> LocalisationAssetData{"locAssetData", "", Saves::Later}; // JSON
}

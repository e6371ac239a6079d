// Saves of players hold these keys, so none may ever change.

#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/settings.h"
#include "support/engine_test.h"

using namespace KRVGameConstants;
using namespace std::string_literals;

namespace
{

// Some other value, which no limit cuts.
int Other(int value) { return value + 5; }
float Other(float value) { return value + 0.25f; }
bool Other(bool value) { return !value; }
std::string Other(const std::string& value) { return value + "?"; }
template <class E>
requires std::is_enum_v<E> E Other(E value) { return static_cast<E>(value == E(1) ? 0 : 1); }

// What the store holds after a write, as old saves have it too: bools as 0 and 1, members by name.
template <class T>
T Kept(const std::string& key)
{
    if constexpr (std::is_same_v<T, bool>)
        return preferences::GetInt(key, 7) == 1;
    else if constexpr (std::is_same_v<T, ControlType> || std::is_same_v<T, DrivingType>)
        return static_cast<T>(preferences::GetInt(key, 7));
    else if constexpr (std::is_enum_v<T>)
        return ParseEnum<T>(preferences::GetText(key)).value_or(static_cast<T>(77));
    else if constexpr (std::is_same_v<T, int>)
        return preferences::GetInt(key, -99);
    else if constexpr (std::is_same_v<T, float>)
        return preferences::GetFloat(key, -99);
    else
        return preferences::GetText(key);
}

template <class Property, class T>
void Check(Property&& property, const std::string& key, T fallback)
{
    static_assert(std::is_same_v<decltype(property.Get()), T>);
    SCOPED_TRACE(key);
    EXPECT_EQ(property.Get(), fallback);
    if constexpr (std::is_assignable_v<Property&, T>)
        property = Other(fallback);
    else
        SaveStored(key, Other(fallback));
    EXPECT_EQ(Kept<T>(key), Other(fallback));
    EXPECT_EQ(property.Get(), Other(fallback));
    preferences::DeleteAll(); // some are the defaults of others
}

}

class StoreTest : public EngineTest
{
};

TEST_F(StoreTest, EveryPropertyHasItsKeyKindAndDefault)
{
    // clang-format off
    Check(CurrentControlType, "CurrentControl", ControlType::STEERING);
    Check(CurrentDrivingType, "CurrentDrivingType", DrivingType::LEFTHAND);
    Check(IsManualTransmission, "IsManualTransmission", false);
    Check(ABSOn, "ABSOn", true);
    Check(AutoParkingOn, "AutoParkingOn", true);
    Check(MasterVolume, "MasterVolume", 0.5f);
    Check(MusicVolume, "MusicVolume", 0.5f);
    Check(EngineVolume, "EngineVolume", 0.5f);
    Check(SelectedInstructorGroup, "SelectedInstructorGroup", 0);
    Check(SelectedInstructorMood, "SelectedInstructorMood", Mood::Happy);
    Check(LoadingZoneDuration, "LoadingDuration", 5.0f);
    Check(KRVGDPRPopupShown, "KRVGDPRPopupShown", false);
    Check(HasBeenAskedToLogin_android, "HasBeenAskedToLogin_an", false);
    Check(isNewUser, "isNewUser", false);
    Check(CheatModeON, "CheatModeON", false);
    Check(CurrentCar, "CurrentCar", "ts_suv_002"s);
    Check(PreviousSelectedCar, "PreviousSelectedCar", "ts_suv_002"s);
    Check(Last_Current_Index, "Last_Current_Index", 0);
    Check(CurrentCarCategory, "CurrentCarCategory", "SUV"s);
    Check(TotalCarsUnlocked, "TotalCarsUnlocked", 1);
    Check(CarUnlockBlip, "CarUnlockBlip", false);
    Check(DownloadedCarCount, "DownloadedCarCount", 0);
    Check(isTestDriving, "isTestDriving", false);
    Check(IsTestDriveDone, "IsTestDriveDone", false);
    Check(gameMode, "CurrentGameMode", GameMode::Campus);
    Check(chapterMode, "chapterState", ChapterMode::Career);
    Check(difficultyPlayed, "difficultyPlayed", CAMPUSDIFFICULTY::NOVICE);
    Check(gameModePlayed, "gameModePlayed", ChapterMode::Career);
    Check(MainMenuState, "MainMenuState", MENUSTATE::Campus_Menu);
    Check(LastPlayedLevelNo, "LastPlayedLevelNo", 0);
    Check(GamePlayCounter, "GamePlayCounter", 0);
    Check(SessionCounter, "SessionCounter", 0);
    Check(ConsecutiveDay, "ConsecutiveDay", 0);
    Check(LevelsWon, "LevelsWon", 0);
    Check(LostLevelCount, "LostLevelCount", -1);
    Check(ChallengeLevelNextCounter, "Challende_Next_counter", 0);
    Check(RemainingLevelsToShow, "RemainingLevelsToShow", 3);
    Check(totalStarCount, "totalStarCount", 0);
    Check(CollectedStars, "CollectedStars", 0);
    Check(PreviousStarCount, "PreviousStarCount", 0);
    Check(PreviousStarCount_old, "PreviousStarCount_old", 0);
    Check(totalXPCount, "totalXPCount", 0);
    Check(previousXP, "previousXP", 0.0f);
    Check(previousXPFloat, "previousXPFloat", 0.0f);
    Check(XPBonusMultiplier, "XPBonusMultiplier", 1.25f);
    Check(CurrentChapterUnlockVideoCount, "FreeDriveUnlockVideoCount", 20);
    Check(CurrentChapterUnlockVideoCounter, "FreeDriveUnlockVideoCounter", 20);
    Check(VideosToPlayOpenWordCounter, "VideosToPlayOpenWordCounter", 1);
    Check(OpenworldGamePlayCount, "OpenworldGamePlayCount", 0);
    Check(CoinsEarned, "CoinsEarned", 0);
    Check(CoinsSpent, "CoinsSpent", 0);
    Check(CoinsSpentOnCars, "CoinsSpentOnCars", 0);
    Check(CoinsSpentOnChapter, "CoinsSpentOnChapter", 0);
    Check(TotalBlueprintsEarned, "TotalBlueprintsEarned", 0);
    Check(BlueprintsSpent, "BlueprintsSpent", 0);
    Check(TotalKeysEarned, "TotalKeysEarned", 0);
    Check(KeysSpent, "KeysSpent", 0);
    Check(RoadSignsCoinsReward, "RoadSignsCoinsReward", 20);
    Check(BlinkersCoinsReward, "BlinkersCoinsReward", 20);
    Check(PutSeatBeltCoinsReward, "PutSeatBeltCoinsReward", 20);
    Check(TrafficSignalsCoinsReward, "TrafficSignalsCoinsReward", 20);
    Check(EngineStartReward, "EngineStartReward", 20);
    Check(VIP_rewardsCount, "VIP_rewardsCount", 0);
    Check(IS_VIP_VIDEO_WATCHED, "IS_VIP_VIDEO_WATCHED", false);
    Check(vip_video_counter, "vip_video_counter", 3);
    Check(free_video_counter, "free_video_counter", 1);
    Check(rewardSystemResetVideoCounter, "rewardSystemResetVideoCounter", 0);
    Check(NoOFAdsWatched, "NoOFAdsWatched", 0);
    Check(fb_watched_video, "fb_watched_video", 0);
    Check(fb_reardedimpression, "fb_reardedimpression", 0);
    Check(fb_interstitial_impression, "fb_interstitial_impression", 0);
    Check(RVInterstitials, "RVInterstitials", 0);
    Check(TotalVideoAdsWatched, "TotalVideoAdsWatched", 0);
    Check(TotalRewardedAdsWatched, "TotalRewardedAdsWatched", 0);
    Check(AndroidRateUsShownCount, "AndroidRateUsShownCount", 0);
    Check(RateUsDone, "RateUsDone", false);
    Check(RateUsGameWinCounter, "RateUsGameWinCounter", 0);
    Check(TimesUpdatePopupShown, "TimesUpdatePopupShown", 0);
    Check(isInterstitialOn, "isInterstitialOn", 1);
    Check(InterstitialTimer_Default, "InterstitialTimer", 60);
    Check(InterstitialTimer_FTUE, "InterstitialTimer_FTUE", 10);
    Check(isDynamicInterstitialTimer, "isDynamicInterstitialTimer", 1);
    Check(IsInGameBanner, "IsInGameBanner", 1);
    Check(IsInGameBannerNight, "IsInGameBannerNight", 0);
    Check(IsInGameBannerMultiplayer, "IsInGameBannerMultiplayer", 0);
    Check(PogoFrequency, "PogoFrequency", 2000);
    Check(PogoStartLevel, "PogoStartLevel", 2);
    Check(LatestAppVersion, "LatestAppVersion", 3.7f);
    Check(AdditionalGiveAwayCoins, "AdditionalGiveAwayCoins", 300);
    Check(RewardInterval, "RewardInterval", 15.0f);
    Check(Vip_bp_Probability, "Vip_bp_Probability", 40.0f);
    Check(Vip_keys_Probability, "Vip_keys_Probability", 17.0f);
    Check(Vip_coins_Probability, "Vip_coins_Probability", 40.0f);
    Check(Vip_car_Probability, "Vip_car_Probability", 3.0f);
    Check(Free_bp_Probability, "Free_bp_Probability", 30.0f);
    Check(Free_keys_Probability, "Free_keys_Probability", 10.0f);
    Check(Free_coins_Probability, "Free_coins_Probability", 60.0f);
    Check(VIP_Video_Count, "VIP_Video_Count", 3);
    Check(Free_Video_Count, "Free_Video_Count", 1);
    Check(ShowFreeGiftOnInterim, "ShowFreeGiftOnInterim", 0);
    Check(ShowFreeGiftOnGameOver, "ShowFreeGiftOnGameOver", 0);
    Check(TotalCoinTimerDuration, "TotalCoinTimerDuration", 6);
    Check(CoinTimerDuration3X, "CoinTimerDuration3X", 3);
    Check(CoinTimerDuration2X, "CoinTimerDuration2X", 3);
    Check(percent2_Star, "percent2", 40);
    Check(percent3_Star, "percent3", 60);
    Check(Star_one_score, "Star_one_score", 50);
    Check(Star_two_score, "Star_two_score", 100);
    Check(Star_three_score, "Star_three_score", 250);
    Check(Challenge_Win_Amount, "Challenge_Win_Amount", 300);
    Check(RoadSignsPoints, "RoadSignsPoints", 1);
    Check(TrafficSignalPoints, "TrafficSignalPoints", 1);
    Check(SeatBeltPoints, "SeatBeltPoints", 1);
    Check(HealthPoint, "HealthPoint", 1);
    Check(IsInGameDoubleDamageOn, "IsInGameDoubleDamageOn", 0);
    Check(DynamicRetryCount, "DynamicRetryCount", 1);
    Check(Grace_plays, "Grace_plays", 3);
    Check(FreeDriveUnlockVideoCount, "FreeDriveUnlockVideoCount", 20);
    Check(CoinsToPlayOpenWord, "CoinsToPlayOpenWord", 2000);
    Check(VideosToPlayOpenWord, "VideosToPlayOpenWord", 1);
    Check(OpenworldGamePlayCountLimit, "OpenworldGamePlayCountLimit", 100000);
    Check(OpenWorldAvaliabilityInterval, "OpenWorldAvaliabilityInterval", 5.0f);
    Check(OpenWorldGameplayInterval, "OpenWorldGameplayInterval", 180.0f);
    Check(starRespawnTime, "starRespawnTime", 4);
    Check(starSelfDestructTime, "starSelfDestructTime", 30);
    Check(FreeDriveCoinValue, "FreeDriveCoinValue", 5);
    Check(freeDriveStartCoins, "freeDriveStartCoins", 5);
    Check(freeDriveEndCoins, "freeDriveEndCoins", 75);
    Check(AssetBundleDownloadCarCount, "AssetBundleDownloadCarCount", 3);
    Check(isTestDriveVisibleInGarage, "isTestDriveVisibleInGarage", 1);
    Check(TestDriveLevelBalance, "TestDriveLevelBalance", 1);
    Check(isUnlockingCarUnlockColors, "isUnlockingCarUnlockColors", 0);
    Check(dynamicVersionCampus, "dynamicVersionCampus", 0.0f);
    Check(dynamicVersionMultiplayer, "dynamicVersionMultiplayer", 0.0f);
    Check(dynamicVersionDynamicCars, "dynamicVersionDynamicCars", 0.0f);
    Check(RemoteConfigCacheSeconds, "RemoteConfigCacheSeconds", 30);
    Check(oldAppVersion, "oldAppVersion", 1.6f);
    Check(Grace_plays_message, "Grace_plays_message", "Please switch on your internet to continue playing"s);

    // Those of one car.
    customisedCar.CarName = "ts_taxi_001";
    Check(isColor(), "isColor_ts_taxi_001", false);
    Check(isNeon(), "isNeon_ts_taxi_001", false);
    Check(isDecal(), "isDecal_ts_taxi_001", false);
    Check(isRim(), "isRim_ts_taxi_001", false);
    Check(isSpoiler(), "isSpoiler_ts_taxi_001", false);
    Check(TotalColorsUnlcoked(), "ts_taxi_001TotalColorsUnlcoked", 0);
    Check(TotalNeonsUnlcoked(), "ts_taxi_001NeonCount", 0);
    Check(TotalDecalsUnlcoked(), "ts_taxi_001DecalCount", 0);
    Check(TotalRimUnlcoked(), "ts_taxi_001RimsCount", 0);
    Check(TotalSpoilersUnlcoked(), "ts_taxi_001SpoilerCount", 0);
    Check(OpponentCarColorNo(), "AI_ts_suv_002_colorNo", 0);
    Check(IsCarUnlocked("a"), "CarIsUnlock_a", false);
    Check(IsCarTestDriveUnlocked("a"), "CarIsTestDriveUnlock_a", false);
    Check(IsColorUnlocked("a", 3), "a_colorUnlocked_3", false);
    Check(IsChapterUnlocked(ChapterMode::FreeDrive), "isChapterUnlocked_FreeDrive", false);
    Check(IsDifficultyUnlocked(CAMPUSDIFFICULTY::NOVICE), "isdifficultyunlocked_NOVICE", false);
    Check(ChapterUnlockCoins(ChapterMode::FreeDrive), "unlock_chapter_coins_FreeDrive", 0);
    Check(ChapterUnlockXP(ChapterMode::FreeDrive), "unlock_chapter_XP_FreeDrive", 0);
    Check(VideoLevelWiseAdCount("career", 12), "VideoLevelWiseAdCount_career12", 0);
    Check(VideoWatchedCount, "VideoWatchedCount_", 0);
    // clang-format on
}

TEST_F(StoreTest, WritesStayWithinTheirLimits)
{
    LevelsWon = 12;
    EXPECT_EQ(LevelsWon, 10);
    for (auto* total : {&CoinsEarned, &CoinsSpent, &CoinsSpentOnCars, &CoinsSpentOnChapter, &TotalBlueprintsEarned,
                        &BlueprintsSpent, &TotalKeysEarned, &KeysSpent, &SelectedInstructorGroup})
    {
        *total = -5;
        EXPECT_EQ(*total, 0) << total->Key();
    }
    EXPECT_EQ(isCarUnlockPopUpShown.Get(), std::vector<bool>(39));

    // Each car has its own, kept as a float of which the whole part counts.
    preferences::SetFloat("sensitivityts_suv_002", 7.9f);
    EXPECT_EQ(tiltSensitivity(), 7);
    CurrentCar = "ts_taxi_001";
    EXPECT_EQ(tiltSensitivity(), 5);
    tiltSensitivity() = 3;
    EXPECT_EQ(preferences::GetFloat("sensitivityts_taxi_001"), 3);
}

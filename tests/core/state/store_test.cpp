// Saves of players hold these keys, so none may ever change.

#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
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

template <class Property>
void Check(Property&& property, const std::string& key)
{
    SCOPED_TRACE(key);
    const auto other = Other(property.Get());
    if constexpr (std::is_assignable_v<Property&, decltype(other)>)
        property = other;
    else
        SaveStored(key, other);
    EXPECT_EQ(Kept<std::decay_t<decltype(other)>>(key), other);
    EXPECT_EQ(property.Get(), other);
    preferences::DeleteAll(); // some are the defaults of others
}

}

class StoreTest : public EngineTest
{
};

TEST_F(StoreTest, EveryPropertyHasItsKeyAndKind)
{
    // clang-format off
    Check(CurrentControlType, "CurrentControl");
    Check(CurrentDrivingType, "CurrentDrivingType");
    Check(IsManualTransmission, "IsManualTransmission");
    Check(ABSOn, "ABSOn");
    Check(AutoParkingOn, "AutoParkingOn");
    Check(MasterVolume, "MasterVolume");
    Check(MusicVolume, "MusicVolume");
    Check(EngineVolume, "EngineVolume");
    Check(SelectedInstructorGroup, "SelectedInstructorGroup");
    Check(SelectedInstructorMood, "SelectedInstructorMood");
    Check(LoadingZoneDuration, "LoadingDuration");
    Check(KRVGDPRPopupShown, "KRVGDPRPopupShown");
    Check(HasBeenAskedToLogin_android, "HasBeenAskedToLogin_an");
    Check(isNewUser, "isNewUser");
    Check(CheatModeON, "CheatModeON");
    Check(CurrentCar, "CurrentCar");
    Check(PreviousSelectedCar, "PreviousSelectedCar");
    Check(Last_Current_Index, "Last_Current_Index");
    Check(CurrentCarCategory, "CurrentCarCategory");
    Check(TotalCarsUnlocked, "TotalCarsUnlocked");
    Check(CarUnlockBlip, "CarUnlockBlip");
    Check(DownloadedCarCount, "DownloadedCarCount");
    Check(isTestDriving, "isTestDriving");
    Check(IsTestDriveDone, "IsTestDriveDone");
    Check(gameMode, "CurrentGameMode");
    Check(chapterMode, "chapterState");
    Check(difficultyPlayed, "difficultyPlayed");
    Check(gameModePlayed, "gameModePlayed");
    Check(MainMenuState, "MainMenuState");
    Check(LastPlayedLevelNo, "LastPlayedLevelNo");
    Check(GamePlayCounter, "GamePlayCounter");
    Check(SessionCounter, "SessionCounter");
    Check(ConsecutiveDay, "ConsecutiveDay");
    Check(LevelsWon, "LevelsWon");
    Check(LostLevelCount, "LostLevelCount");
    Check(ChallengeLevelNextCounter, "Challende_Next_counter");
    Check(RemainingLevelsToShow, "RemainingLevelsToShow");
    Check(totalStarCount, "totalStarCount");
    Check(CollectedStars, "CollectedStars");
    Check(PreviousStarCount, "PreviousStarCount");
    Check(PreviousStarCount_old, "PreviousStarCount_old");
    Check(totalXPCount, "totalXPCount");
    Check(previousXP, "previousXP");
    Check(previousXPFloat, "previousXPFloat");
    Check(XPBonusMultiplier, "XPBonusMultiplier");
    Check(CurrentChapterUnlockVideoCount, "FreeDriveUnlockVideoCount");
    Check(CurrentChapterUnlockVideoCounter, "FreeDriveUnlockVideoCounter");
    Check(VideosToPlayOpenWordCounter, "VideosToPlayOpenWordCounter");
    Check(OpenworldGamePlayCount, "OpenworldGamePlayCount");
    Check(CoinsEarned, "CoinsEarned");
    Check(CoinsSpent, "CoinsSpent");
    Check(CoinsSpentOnCars, "CoinsSpentOnCars");
    Check(CoinsSpentOnChapter, "CoinsSpentOnChapter");
    Check(TotalBlueprintsEarned, "TotalBlueprintsEarned");
    Check(BlueprintsSpent, "BlueprintsSpent");
    Check(TotalKeysEarned, "TotalKeysEarned");
    Check(KeysSpent, "KeysSpent");
    Check(RoadSignsCoinsReward, "RoadSignsCoinsReward");
    Check(BlinkersCoinsReward, "BlinkersCoinsReward");
    Check(PutSeatBeltCoinsReward, "PutSeatBeltCoinsReward");
    Check(TrafficSignalsCoinsReward, "TrafficSignalsCoinsReward");
    Check(EngineStartReward, "EngineStartReward");
    Check(VIP_rewardsCount, "VIP_rewardsCount");
    Check(IS_VIP_VIDEO_WATCHED, "IS_VIP_VIDEO_WATCHED");
    Check(vip_video_counter, "vip_video_counter");
    Check(free_video_counter, "free_video_counter");
    Check(rewardSystemResetVideoCounter, "rewardSystemResetVideoCounter");
    Check(NoOFAdsWatched, "NoOFAdsWatched");
    Check(fb_watched_video, "fb_watched_video");
    Check(fb_reardedimpression, "fb_reardedimpression");
    Check(fb_interstitial_impression, "fb_interstitial_impression");
    Check(RVInterstitials, "RVInterstitials");
    Check(TotalVideoAdsWatched, "TotalVideoAdsWatched");
    Check(TotalRewardedAdsWatched, "TotalRewardedAdsWatched");
    Check(AndroidRateUsShownCount, "AndroidRateUsShownCount");
    Check(RateUsDone, "RateUsDone");
    Check(RateUsGameWinCounter, "RateUsGameWinCounter");
    Check(TimesUpdatePopupShown, "TimesUpdatePopupShown");
    Check(isInterstitialOn, "isInterstitialOn");
    Check(InterstitialTimer_Default, "InterstitialTimer");
    Check(InterstitialTimer_FTUE, "InterstitialTimer_FTUE");
    Check(isDynamicInterstitialTimer, "isDynamicInterstitialTimer");
    Check(IsInGameBanner, "IsInGameBanner");
    Check(IsInGameBannerNight, "IsInGameBannerNight");
    Check(IsInGameBannerMultiplayer, "IsInGameBannerMultiplayer");
    Check(PogoFrequency, "PogoFrequency");
    Check(PogoStartLevel, "PogoStartLevel");
    Check(LatestAppVersion, "LatestAppVersion");
    Check(AdditionalGiveAwayCoins, "AdditionalGiveAwayCoins");
    Check(RewardInterval, "RewardInterval");
    Check(Vip_bp_Probability, "Vip_bp_Probability");
    Check(Vip_keys_Probability, "Vip_keys_Probability");
    Check(Vip_coins_Probability, "Vip_coins_Probability");
    Check(Vip_car_Probability, "Vip_car_Probability");
    Check(Free_bp_Probability, "Free_bp_Probability");
    Check(Free_keys_Probability, "Free_keys_Probability");
    Check(Free_coins_Probability, "Free_coins_Probability");
    Check(VIP_Video_Count, "VIP_Video_Count");
    Check(Free_Video_Count, "Free_Video_Count");
    Check(ShowFreeGiftOnInterim, "ShowFreeGiftOnInterim");
    Check(ShowFreeGiftOnGameOver, "ShowFreeGiftOnGameOver");
    Check(TotalCoinTimerDuration, "TotalCoinTimerDuration");
    Check(CoinTimerDuration3X, "CoinTimerDuration3X");
    Check(CoinTimerDuration2X, "CoinTimerDuration2X");
    Check(percent2_Star, "percent2");
    Check(percent3_Star, "percent3");
    Check(Star_one_score, "Star_one_score");
    Check(Star_two_score, "Star_two_score");
    Check(Star_three_score, "Star_three_score");
    Check(Challenge_Win_Amount, "Challenge_Win_Amount");
    Check(RoadSignsPoints, "RoadSignsPoints");
    Check(TrafficSignalPoints, "TrafficSignalPoints");
    Check(SeatBeltPoints, "SeatBeltPoints");
    Check(HealthPoint, "HealthPoint");
    Check(IsInGameDoubleDamageOn, "IsInGameDoubleDamageOn");
    Check(DynamicRetryCount, "DynamicRetryCount");
    Check(Grace_plays, "Grace_plays");
    Check(FreeDriveUnlockVideoCount, "FreeDriveUnlockVideoCount");
    Check(CoinsToPlayOpenWord, "CoinsToPlayOpenWord");
    Check(VideosToPlayOpenWord, "VideosToPlayOpenWord");
    Check(OpenworldGamePlayCountLimit, "OpenworldGamePlayCountLimit");
    Check(OpenWorldAvaliabilityInterval, "OpenWorldAvaliabilityInterval");
    Check(OpenWorldGameplayInterval, "OpenWorldGameplayInterval");
    Check(starRespawnTime, "starRespawnTime");
    Check(starSelfDestructTime, "starSelfDestructTime");
    Check(FreeDriveCoinValue, "FreeDriveCoinValue");
    Check(freeDriveStartCoins, "freeDriveStartCoins");
    Check(freeDriveEndCoins, "freeDriveEndCoins");
    Check(AssetBundleDownloadCarCount, "AssetBundleDownloadCarCount");
    Check(isTestDriveVisibleInGarage, "isTestDriveVisibleInGarage");
    Check(TestDriveLevelBalance, "TestDriveLevelBalance");
    Check(isUnlockingCarUnlockColors, "isUnlockingCarUnlockColors");
    Check(dynamicVersionCampus, "dynamicVersionCampus");
    Check(dynamicVersionMultiplayer, "dynamicVersionMultiplayer");
    Check(dynamicVersionDynamicCars, "dynamicVersionDynamicCars");
    Check(RemoteConfigCacheSeconds, "RemoteConfigCacheSeconds");
    Check(oldAppVersion, "oldAppVersion");
    Check(Grace_plays_message, "Grace_plays_message");

    // Those of one car.
    customisedCar.CarName = "ts_taxi_001";
    Check(isColor(), "isColor_ts_taxi_001");
    Check(isNeon(), "isNeon_ts_taxi_001");
    Check(isDecal(), "isDecal_ts_taxi_001");
    Check(isRim(), "isRim_ts_taxi_001");
    Check(isSpoiler(), "isSpoiler_ts_taxi_001");
    Check(TotalColorsUnlcoked(), "ts_taxi_001TotalColorsUnlcoked");
    Check(TotalNeonsUnlcoked(), "ts_taxi_001NeonCount");
    Check(TotalDecalsUnlcoked(), "ts_taxi_001DecalCount");
    Check(TotalRimUnlcoked(), "ts_taxi_001RimsCount");
    Check(TotalSpoilersUnlcoked(), "ts_taxi_001SpoilerCount");
    Check(OpponentCarColorNo(), "AI_ts_suv_002_colorNo");
    Check(IsCarUnlocked("a"), "CarIsUnlock_a");
    Check(IsCarTestDriveUnlocked("a"), "CarIsTestDriveUnlock_a");
    Check(IsColorUnlocked("a", 3), "a_colorUnlocked_3");
    Check(IsChapterUnlocked(ChapterMode::FreeDrive), "isChapterUnlocked_FreeDrive");
    Check(IsDifficultyUnlocked(CAMPUSDIFFICULTY::NOVICE), "isdifficultyunlocked_NOVICE");
    Check(ChapterUnlockCoins(ChapterMode::FreeDrive), "unlock_chapter_coins_FreeDrive");
    Check(ChapterUnlockXP(ChapterMode::FreeDrive), "unlock_chapter_XP_FreeDrive");
    Check(VideoLevelWiseAdCount("career", 12), "VideoLevelWiseAdCount_career12");
    Check(VideoWatchedCount, "VideoWatchedCount_");
    // clang-format on
}

TEST_F(StoreTest, WithoutAWordFromTheStudioNothingAsksForMoreThanThreeVideos)
{
    for (const auto* videos : {&CurrentChapterUnlockVideoCounter, &FreeDriveUnlockVideoCount, &VideosToPlayOpenWord,
                               &VIP_Video_Count, &Free_Video_Count, &OpenWorldVariables::OpenWorldentry_videos_count})
        EXPECT_LE(*videos, 3) << videos->Key();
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

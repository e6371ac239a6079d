// Gifts and crates, as players open them: what is shown is what the purse gains, whatever happens in between.

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "economy/experience/experience.h"
#include "economy/gifts/reward_system.h"
#include "framework/game/game_manager.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "support/purse_test.h"
#include "ui/navigation/back_button.h"
#include "ui/rewards/chapter_rewards.h"

using namespace KRVGameConstants;
using namespace std::chrono_literals;

namespace
{

class RewardsTest : public PurseTest
{
protected:
    RewardsTest() { GiveCrate(); }
    void GiveCrate() // for VIPs, and without a car
    {
        Vip_car_Probability = 0;
        LevelsWon = 10;
        VIP_rewardsCount = 1;
    }
    void OpenRewards()
    {
        Press("/Menu/Rewards");
        Seconds(0.3f);
    }
    void OpenResult()
    {
        LastPlayedLevelNo = 3; // before, there are no crates
        scenes::Load("InterimScreen");
        Seconds(0.1f);
        for (int i = 0; i < 50 && !FindObject("/Crates")->IsActive(); ++i) Seconds(0.1f); // first come the stars
        Seconds(0.4f);
    }
};

}

TEST_F(RewardsTest, WhatIsShownIsWhatThePurseGains)
{
    const struct
    {
        const char *screen, *opens, *opened;
        bool isWaitedFor;                                   // by all that is free
        std::string_view video;                             // where the studio sees that it was asked for
        const char *told = "unlock_item", *count = "count"; // and what it brought
    } cases[] = {
        {"Rewards", "/Rewards/Gift/Boxes/Blue", "/Rewards/GiftOpened", true, "freegift_rewards_video",
         "freegift_video_watched", "coins"},
        {"Rewards", "/Rewards/Free/Open", "/Rewards/FreeOpened", true, "freegift_rewards_video"},
        {"Rewards", "/Rewards/Vip/Open", "/Rewards/VipOpened", false, "rv_double_it_vipcrate_rewards"},
        {"InterimScreen", "/Crates/Shown/Free/Open", "/Crates/Opened/Free", true, "rv_double_it_freecrate_interim"},
        {"InterimScreen", "/Crates/Shown/Vip/Open", "/Crates/Opened/Vip", false, "rv_double_it_vipcrate_interim"}};
    for (const auto& c : cases)
    {
        SCOPED_TRACE(std::string(c.screen) + c.opens);
        if (std::string_view(c.screen) == "Rewards")
            OpenRewards();
        else
            OpenResult();
        Seconds(0.5f);
        const Balances before = Owned();
        Press(c.opens);
        const Balances after = Owned();
        EXPECT_EQ(OwnedAfterCrash(), after);
        EXPECT_EQ(IS_FREE_REWARD_AVAILABLE(), !c.isWaitedFor);
        EXPECT_EQ(IS_VIP_REWARD_AVAILABLE(), c.isWaitedFor);

        Seconds(4.5f);
        const std::string opened = c.opened;
        const int prize = Number(opened + "/Prize/Amount/Count");
        int gained = 0, currencies = 0;
        for (size_t i = 0; i < after.size(); ++i) gained += after[i] - before[i], currencies += after[i] != before[i];
        EXPECT_EQ(gained, prize);
        EXPECT_EQ(currencies, 1);

        // And once more for a video.
        const char* offers[] = {"Coins", "BluePrints", "Keys"};
        for (size_t i = 0; i < after.size(); ++i)
        {
            const std::string offer = opened + "/Buttons/Offers/" + offers[i];
            if (!ui::IsShown(*FindObject(offer))) continue;
            Press(offer);
            Seconds(0.2f);
            ASSERT_TRUE(services.ads.onScreen);
            EXPECT_EQ(services.ads.onScreen->placement, c.video);
            services.ads.CloseVideo(); // too early
            Seconds(0.2f);
            EXPECT_EQ(Owned(), after);
            Press(offer);
            WatchVideo();
            Balances doubled = after;
            doubled[i] += prize;
            EXPECT_EQ(Owned(), doubled);
            EXPECT_EQ(OwnedAfterCrash(), doubled);
            EXPECT_EQ(services.analytics.Last(c.told).Text(c.count), std::to_string(prize));
            EXPECT_FALSE(ui::IsShown(*FindObject(offer)));
        }
        Seconds(3);
        EXPECT_EQ(Number(opened + "/Prize/Amount/Count"), prize * 2);
        Press(opened + "/Buttons/Continue");
        EXPECT_FALSE(FindObject(opened)->IsActive());
        Begin();
        GiveCrate();
    }
}

TEST_F(RewardsTest, VideosOpenEachCrateOnceAndLeaveTheWaitAlone)
{
    Free_Video_Count = 3;
    VIP_Video_Count = 2;
    LevelsWon = VIP_rewardsCount = 0;
    OpenRewards();
    Press("/Rewards/Free/Open");
    Seconds(4);
    Press("/Rewards/FreeOpened/Buttons/Continue");
    const auto wait = RewardSystem::Instance()->GetRemainingTime();
    for (const auto& [crate, videos] : {std::pair("/Rewards/Free", 3), std::pair("/Rewards/Vip", 2)})
        for (int left = videos; left > 0; --left)
        {
            EXPECT_FALSE(ui::IsShown(*FindObject(crate + std::string("/Open"))));
            Press(crate + std::string("/Watch"));
            WatchVideo();
        }
    for (const char* crate : {"Free", "Vip"})
    {
        Press(fmt::format("/Rewards/{}/Open", crate));
        Seconds(4);
        Press(fmt::format("/Rewards/{}Opened/Buttons/Continue", crate));
        for (const char* way : {"Open", "Watch"})
            EXPECT_FALSE(ui::IsShown(*FindObject(fmt::format("/Rewards/{}/{}", crate, way)))) << crate << way;
    }
    EXPECT_GT(RewardSystem::Instance()->GetRemainingTime(), wait - 1min);
    EXPECT_LE(RewardSystem::Instance()->GetRemainingTime(), wait);

    VIP_Video_Count = 0; // one is the least
    time::SetDate(time::Date() + 16h);
    Seconds(1.5f);
    Press("/Rewards/Free/Open");
    Seconds(4);
    Press("/Rewards/FreeOpened/Buttons/Continue");
    EXPECT_TRUE(ui::IsShown(*FindObject("/Rewards/Free/Watch"))) << "once again until the next";
    Press("/Rewards/Vip/Watch");
    WatchVideo();
    EXPECT_TRUE(ui::IsShown(*FindObject("/Rewards/Vip/Open")));
}

TEST_F(RewardsTest, AVideoForTheGiftOpensNoCrateAndTheMenusGiftIsThatOfEveryLesson)
{
    GameManager::Instance()->SelectWorld(1);
    GameManager::Instance()->Levels->SetSelected(150); // which pays half as much again
    OpenRewards();
    for (const bool isByVideo : {false, true})
    {
        EXPECT_EQ(ui::IsShown(*FindObject("/Rewards/Free/Open")), !isByVideo);
        EXPECT_EQ(ui::IsShown(*FindObject("/Rewards/Gift/Choose/Or")), !isByVideo);
        const int before = Owned()[0];
        Press("/Rewards/Gift/Boxes/Blue");
        EXPECT_EQ(std::ranges::count(Rewards, Owned()[0] - before), 1);
        Seconds(4.5f);
        Press("/Rewards/GiftOpened/Buttons/Continue");
        const auto left = RewardSystem::Instance()->GetRemainingTime();
        if (isByVideo) EXPECT_LT(left, 5min) << "the free one comes when it would have come";
        if (isByVideo) break;
        time::SetDate(time::Date() + left - 4min);
        Press("/Rewards/Gift/Watch");
        WatchVideo();
    }
}

TEST_F(RewardsTest, AGiftThatAVideoHasOpenedWaitsWhileACrateIsTaken)
{
    OpenRewards();
    Press("/Rewards/Gift/Boxes/Blue");
    Seconds(4.5f);
    Press("/Rewards/GiftOpened/Buttons/Continue");
    Press("/Rewards/Gift/Watch");
    WatchVideo();
    time::SetDate(time::Date() + 16h); // the next day
    Seconds(1.5f);
    Press("/Rewards/Free/Open");
    Seconds(4.5f);
    Press("/Rewards/FreeOpened/Buttons/Continue");
    const int before = Owned()[0];
    Press("/Rewards/Gift/Boxes/Blue");
    EXPECT_GT(Owned()[0], before);
}

TEST_F(RewardsTest, WhoeverWatchedVideosBeforeTheLastLessonOpensTwo)
{
    VIP_Video_Count = 1;
    LevelsWon = 9, VIP_rewardsCount = 0;
    OpenRewards();
    Press("/Rewards/Vip/Watch");
    WatchVideo();
    LevelsWon = 10;
    for (int i = 0; i < 2; ++i)
    {
        const Balances before = Owned();
        Press("/Rewards/Vip/Open");
        EXPECT_NE(Owned(), before);
        Seconds(4.5f);
        Press("/Rewards/VipOpened/Buttons/Continue");
    }
    EXPECT_FALSE(ui::IsShown(*FindObject("/Rewards/Vip/Open")));
}

TEST_F(RewardsTest, SomeCratesHoldACarUntilAllOfThemAreWon)
{
    Vip_car_Probability = 1e9f;
    VIP_rewardsCount = 20;
    OpenRewards();
    const int cars = TotalCarsUnlocked;
    const log::Capture log;
    int won = 0;
    for (;; ++won)
    {
        const Balances before = Owned();
        Press("/Rewards/Vip/Open");
        if (Owned() != before) break;
        EXPECT_EQ(TotalCarsUnlocked, cars + won + 1);
        Seconds(4);
        EXPECT_TRUE(ui::IsShown(*FindObject("/Rewards/VipOpened/Buttons/Offers/Car")));
        Press("/Rewards/VipOpened/Buttons/Continue");
    }
    EXPECT_EQ(won, 8);
    EXPECT_EQ(log.Count(log::Level::Warning), 0) << "one is shown while the one before is put away";
}

TEST_F(RewardsTest, ANewLevelOfExperiencePaysOnceAndBringsItsCar)
{
    for (const bool leavesEarly : {false, true})
    {
        totalStarCount = 30;
        ChapterUnlockXP(ChapterMode::FreeDrive) = 4;
        drive::Ended(true);
        drive::Rated(3);
        drive::EarnedCoins(137, 0, 1);
        if (leavesEarly) experience::Gained(3); // else by an older version, which kept no bonus
        scenes::Load("InterimScreen");
        Seconds(leavesEarly ? 1.5f : 7);
        EXPECT_EQ(IsCarUnlocked("kv_suv_001"), !leavesEarly);
        if (leavesEarly) // the next result tells of it, before the game goes on, and whatever that drive has brought
        {
            EXPECT_EQ(Owned()[0], 0);
            drive::Begin();
            drive::Ended(true);
            scenes::Load("GameOver");
            Seconds(1);
            Press("/Result/Next");
            Seconds(2);
        }
        EXPECT_EQ(Number("/Experience/New/Level/Bonus/Amount"), 170);
        EXPECT_EQ(Owned()[0], 170);
        EXPECT_EQ(OwnedAfterCrash()[0], 170);
        Press("/Experience/New/Level/Continue");
        Seconds(7);
        EXPECT_TRUE(ui::Shows("Muddy Boots"));
        EXPECT_EQ(services.analytics.Last("chapter_unlock").Text("chapter_unlocked"), "freedrive");
        Press("/Experience/New/Car/Buttons/Continue");
        scenes::Load("GameOver");
        Seconds(6);
        EXPECT_FALSE(FindObject("/Experience/New/Level")->IsActive());
        EXPECT_EQ(Owned()[0], 170);
        Begin();
    }
}

TEST_F(RewardsTest, WhoeverFindsTheCarOfANewLevelInTheGarageIsStillToldOfIt)
{
    SetTotalXPCount(4);
    for (int visit = 0; visit < 2; ++visit) CarDynamicData::UnlockByExperience();
    EXPECT_EQ(CarDynamicData::TakeUntold(), "kv_suv_001");
    EXPECT_EQ(CarDynamicData::TakeUntold(), "");
}

TEST_F(RewardsTest, ANewLevelWaitsUntilACrateIsClosed)
{
    totalStarCount = 30;
    drive::Ended(true);
    drive::Rated(3);
    OpenResult();
    Press("/Crates/Shown/Vip/Open");
    Seconds(8);
    const Object& level = *FindObject("/Experience/New/Level");
    EXPECT_FALSE(level.IsActive());
    Press("/Crates/Opened/Vip/Buttons/Continue");
    Seconds(1);
    EXPECT_TRUE(level.IsActive());
}

TEST_F(RewardsTest, EveryFifthRaceBringsTheNextStep)
{
    drive::Ended(true);
    IsCarUnlocked("ts_cup_002") = true;
    const struct
    {
        Balances gain;
        const char* car = "";
    } steps[] = {{{600, 0, 0}}, {{0, 10, 0}},   {{}, "ts_suv_004"}, {{1200, 0, 0}}, {{0, 20, 0}},
                 {{0, 7, 0}},   {{2500, 0, 0}}, {{}, "ts_911_002"}, {{400, 0, 0}},  {{0, 4, 0}}};
    for (const auto& step : steps)
    {
        Balances expected = Owned();
        for (size_t i = 0; i < expected.size(); ++i) expected[i] += step.gain[i];
        ChallengeData::ChallengeLevelWinCount = ChallengeData::WinsForReward + 1;
        ChallengeData::IsChallengeRewardAvailable = true;
        scenes::Load("RaceResults");
        Seconds(1); // the game goes on before it is paid out
        EXPECT_TRUE(ChallengeData::IsChallengeRewardAvailable);
        scenes::Load("RaceResults");
        Seconds(3);
        EXPECT_EQ(Owned(), expected);
        EXPECT_EQ(OwnedAfterCrash(), expected);
        EXPECT_TRUE(!*step.car || IsCarUnlocked(step.car)) << step.car;
        EXPECT_EQ(ChallengeData::ChallengeLevelWinCount, 1) << "the next one was won before it was paid";
    }
}

TEST_F(RewardsTest, FinishedGroupsOfLessonsPayOnceEach)
{
    for (int number = 1; number <= 15; ++number) GameManager::Instance()->Levels->GetItem(number)->IsUnlocked = true;
    scenes::Load("InterimScreen");
    Seconds(3);
    for (const Balances& paid : {Balances{0, 4, 0}, Balances{0, 4, 4}})
    {
        Seconds(5);
        EXPECT_EQ(Owned(), paid);
        EXPECT_EQ(OwnedAfterCrash(), paid);
        Press("/Experience/New/Chapter/Buttons/Continue");
    }
    EXPECT_EQ(services.analytics.Count("chapter_reward_popup"), 4) << "two were shown, and seen";
    for (const char* next : {"InterimScreen", "GameOver"})
    {
        scenes::Load(next);
        Seconds(6);
        EXPECT_FALSE(FindObject("/Experience/New/Chapter")->IsActive());
    }
    EXPECT_EQ(Owned(), (Balances{0, 4, 4}));

    drive::Ended(true); // the last two groups end with races
    for (const auto& [race, paid] : {std::pair(14, Balances{0, 4, 16}), {40, Balances{0, 24, 16}}})
    {
        SelectLevel(ChapterMode::Challenge, race);
        chapterMode = ChapterMode::Challenge;
        ChallengeLevelNextCounter = race; // all of them have been open
        scenes::Load("GameOver");
        Seconds(3);
        EXPECT_TRUE(ui::Shows(fmt::format("Races 1 to {}: done", race)));
        EXPECT_EQ(Owned(), paid);
    }
}

TEST_F(RewardsTest, AfterALessonAGiftTakesTurnsUnlessTheNextDifficultyIsNear)
{
    ShowFreeGiftOnGameOver = 1;
    drive::Ended(true);
    const struct
    {
        int level;
        const char* shown;
    } cases[] = {{5, "Gift"},  {6, "Ready"},       {7, "Gift"}, {24, "Difficulty"},
                 {23, "Gift"}, {26, "Difficulty"}, {27, "Gift"}};
    for (const auto& c : cases)
    {
        GameManager::Instance()->SelectWorld(1);
        for (const auto& lesson : GameManager::Instance()->Levels->Items)
        {
            lesson->IsUnlocked = lesson->Number <= c.level + 1;
            lesson->StarWon(1, lesson->Number <= c.level && lesson->Number != 12); // he was led past that one
        }
        GameManager::Instance()->Levels->SetSelected(c.level);
        scenes::Load("GameOver");
        Seconds(1);
        for (const char* panel : {"Gift", "Ready", "Difficulty"})
            EXPECT_EQ(FindObject(std::string("/Result/Panel/Won/Next/") + panel)->IsActive(),
                      !std::strcmp(panel, c.shown))
                << c.level << panel;
    }
}

TEST_F(RewardsTest, LeadBackToTheTabThatWasOpen)
{
    for (const auto& [tab, scene] : {std::pair("Challenge", "Challenge_Menu"), std::pair("Career", "Campus_Menu")})
        for (const bool byKey : {false, true})
        {
            Press(std::string("/Menu/Tabs/") + tab);
            OpenRewards();
            EXPECT_FALSE(scenes::IsLoaded(scene));
            if (byKey)
                KRVBackButtonHelper::BackButtonPressed();
            else
                Press("/Rewards/Back");
            Seconds(0.3f);
            EXPECT_TRUE(scenes::IsLoaded(scene));
            EXPECT_FALSE(scenes::IsLoaded("Rewards"));
            EXPECT_EQ(scenes::All().size(), 2u);
        }
}

TEST_F(RewardsTest, TheLastLessonByNightBringsItsKeysOnceAndOnlyToWhoeverHasWon)
{
    OpenResult();
    auto& popup = *FindComponent<ShowChapterRewardPopup>(true);
    preferences::SetInt("Night_KeysReward", 4);
    const struct
    {
        int lesson;
        bool isWon;
        int keys;
    } cases[]{{160, true, 0}, {149, true, 0}, {156, false, 0}, {156, true, 4}, {156, true, 0}};
    for (const auto& c : cases)
    {
        LevelOf(ChapterMode::Career, c.lesson)->StarWon(1, c.isWon);
        const int before = Owned()[2];
        popup.CheckForChapterCompleted();
        EXPECT_EQ(Owned()[2], before + c.keys);
    }
}

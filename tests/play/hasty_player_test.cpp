// Somebody who clicks twice, and presses Escape just as something ends.

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/scene.h"
#include "engine/net/http.h"
#include "levels/level_data_manager.h"
#include "play/results/rewards_drive_manager.h"
#include "races/challenge_data.h"
#include "support/started_level.h"
#include "vehicle/drive/level_controller.h"

using namespace KRVGameConstants;

namespace
{

class HastyPlayer : public StartedLevel
{
protected:
    static bool IsFree(const char* element) { return ui::ObstacleTo(element).empty(); }
    static bool IsMenu() { return FindObject("/Menu/Tabs") && IsFree("/Menu/Settings"); }

    void Click(const char* element, int times = 1)
    {
        ASSERT_TRUE(WaitUntil([=] { return IsFree(element); })) << element << ": " << ui::ObstacleTo(element);
        const Vector2 point = *ui::FreePointOf(*FindObject(element));
        for (; times > 0; --times)
            for (const auto phase : {input::Phase::Began, input::Phase::Ended})
                input::SendTouch(1, phase, point), Frames(3);
    }
    void DoubleClick(const char* element) { Click(element, 2); }
    void PressAtOnce(const char* key) // whatever has just appeared
    {
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }
    static std::string OpenScenes()
    {
        std::string names;
        for (const Scene* scene : scenes::All()) names += scene->name + " ";
        return names;
    }
    void OpenMenu()
    {
        KRVGDPRPopupShown = true;
        preferences::SetText("FTUE_Intro", "oneTime");
        scenes::Load("Boot");
        ASSERT_TRUE(WaitUntil(&IsMenu));
    }
};

}

TEST_F(HastyPlayer, SeesTheWelcomeTheGiftAndTheFirstTask)
{
    scenes::Load("Boot");
    for (const char* button : {"/Title/Anywhere", "OkButton", "LetsPlay", "/Intro/Panel/Start"})
    {
        ASSERT_TRUE(WaitUntil([=] { return IsFree(button); })) << button;
        Seconds(1);
        ASSERT_TRUE(IsFree(button)) << button << " has gone by itself";
        DoubleClick(button);
    }
}

TEST_F(HastyPlayer, PaysForACupOnce)
{
    net::SetOnline(true);
    OpenMenu();
    ScoreManager::SetCoinBalance(500);
    Click("/Menu/Tabs/Challenge");
    DoubleClick("/Challenge/SundayCup/Enter");
    Seconds(1);
    EXPECT_TRUE(scenes::IsLoaded("MatchMaking"));
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 460);
}

// Also in the frames in which the drive turns into its result.
TEST_F(HastyPlayer, SeesTheResultWheneverHePressesEscape)
{
    for (const bool wins : {true, false})
        for (const int frames : {0, 1, 10, 30})
        {
            SCOPED_TRACE(fmt::format("{}, {} frames later", wins ? "won" : "lost", frames));
            StartLevel("Level_1");
            wins ? LevelController::Instance()->WinTheGame() : LevelController::Instance()->LoseTheGame();
            Frames(frames);
            PressAtOnce("Escape");
            const char* result = wins ? "InterimScreen" : "GameOver";
            EXPECT_TRUE(WaitUntil([=, this] {
                if (IsFree("GiveUp")) Click("GiveUp");
                return scenes::IsLoaded(result);
            })) << OpenScenes();
            Seconds(2);
            EXPECT_TRUE(scenes::IsLoaded(result)) << OpenScenes();
        }
}

TEST_F(HastyPlayer, GetsWhatAnAdvertPaysAndStaysWhereItWas)
{
    net::SetOnline(true);
    OpenMenu();
    StartLevel("Level_1");
    LevelController::Instance()->WinTheGame();
    Click("/Result/Offer/Coins/Watch");
    Seconds(12); // else it pays nothing
    Click("CloseAd");
    PressAtOnce("Escape");
    Seconds(1);
    EXPECT_TRUE(FindObject("/Result/Offer/Coins/Won")->IsActive());
    EXPECT_TRUE(IsFree("/Result/Continue"));
}

// The result invites to a race, and a crate beside it has a car.
TEST_F(HastyPlayer, DrivesACarThatHeWinsInTheNextLessonAndNotInTheRaceBesideIt)
{
    net::SetOnline(true);
    OpenMenu();
    constexpr int BeforeFirstRace = 4;
    SelectLevel(ChapterMode::Career, BeforeFirstRace + 1)->IsUnlocked = true;
    SelectLevel(ChapterMode::Career, BeforeFirstRace);
    ChallengeData::Instance()->IsChallengeAvailable(); // it is now
    LastPlayedLevelNo = BeforeFirstRace;
    drive::Ended(true);
    drive::Rated(3);
    drive::EarnedCoins(100, 0, 1);
    scenes::Load("InterimScreen");
    ASSERT_TRUE(WaitUntil([] { return IsFree("/Result/Offer/Race/Play"); }))
        << OpenScenes() << ui::ObstacleTo("/Result/Offer/Race/Play");
    RewardsDriveManager::NextLevel();
    ASSERT_TRUE(WaitUntil([] { return IsFree("/Intro/Panel/Start"); }));
    EXPECT_EQ(LevelSceneToLoad, "Level_5");
    EXPECT_EQ(gameMode, GameMode::Campus);
}

TEST_F(HastyPlayer, ComesBackFromAnyTwoScreens)
{
    net::SetOnline(true);
    const char* ways[] = {"/Menu/Settings",       "/Menu/Rewards",        "/Menu/Garage",     "/Menu/Tabs/Shop",
                          "/Menu/Tabs/FreeDrive", "/Menu/Tabs/Challenge", "/Menu/Tabs/Career"};
    OpenMenu();
    for (const char* first : ways)
        for (const char* second : ways)
        {
            SCOPED_TRACE(fmt::format("{}, then {}", first, second));
            Click(first);
            Seconds(0.5f);
            if (FindObject(second) && IsFree(second)) Click(second);
            for (int i = 0; i < 4 && !IsMenu(); ++i) Press("Escape"), Seconds(0.5f);
            ASSERT_TRUE(IsMenu());
        }
}

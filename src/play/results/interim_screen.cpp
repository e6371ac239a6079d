#include "play/results/interim_screen.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/scene_requests.h"
#include "engine/core/time.h"
#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "framework/item_display/rolling_number.h"
#include "garage/car_turn.h"
#include "garage/offers/car_upsell_manager.h"
#include "levels/level_data_manager.h"
#include "play/level/end_level_event.h"
#include "play/results/landing_stars.h"
#include "play/results/ways_on.h"
#include "races/challenge_data.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;
using KRVFirebaseEventsManager::LevelEvent;

SCENE_FIELDS(InterimScreen, team1, team2, captionText, CoinsEarnedText, forStarsText, BluePrintEarnedText,
             StarCaptionText, examCaption, bluePrintsPanel, CoinsEarnedUpdated, Coin_flipperPanel, two_X, three_X,
             twoX_titleImage, balck_two_X_sprite, double_coins_display, watch_vide_button, CoinsWonPanel,
             CoinsMultiplierPanel, challengePanel, rewardtext, rateUsPanel, FeedbackPanel, Scratch_Panel, offer, crates)
SCENE_OPERATIONS(InterimScreen, StarsLanded, WatchVideoToMultiplyCoin, OfferTwice, StartLevel, RateGame,
                 RateUsPopupLater, RateUsPopupclose, FeedbackButton, ShowEndScreen, Replay, OpenLevelSelect,
                 OpenFreeGifts)

namespace
{

constexpr int LevelsWithoutEndScreen = 2; // the first ones: the next follows at once

bool IsNextPressed()
{
    const auto screen = InterimScreen::Instance();
    return screen && screen->nextPressed;
}
ANSWERS(IsInterimNextPressed, IsNextPressed)

}

void InterimScreen::OnCreate()
{
    Newest::OnCreate();
    OpenScreens::Add(GameScreen::Interim, *this);
    for (const auto& panel : {Scratch_Panel, Coin_flipperPanel, challengePanel}) panel->SetActive(false);
    bluePrintsPanel->SetActive(driveResult.BluePrintsEarned > 0);
    results::FreeMemory();
    team1->SetActive(SelectedInstructorGroup == 0);
    team2->SetActive(SelectedInstructorGroup != 0);
}

void InterimScreen::OnStart()
{
    HandleAchievementUnlockingForDifficulty();
    CoinsWonPanel->SetActive(false);
    CountFirstWin();
    LevelEvent("interim_and_win_screen").With("action", "shown").Send();
    ShowResult();
    levels::ReadAhead();
    CarUpsellManager::CountWin();
    KRVAdHelper::ToggleBanner(true);
    if (ShowingRateUsPopup()) CountRating(nullptr);
    if (const int opened = ChallengeData::TakeOpened())
        InviteToRace(opened);
    else
        OfferCoins();
    End_levelEvents();
    car_turn::End(CarTurn::Tried);
    levels::CheckForChapterUnlock();
    if (LastPlayedLevelNo == LevelsWithoutEndScreen) results::CheckForInterstitial();
}

// First the stars. A newcomer has enough to look at without crates.
void InterimScreen::StarsLanded()
{
    landed = time::RealNow();
    offer->SetActive(true);
    crates->SetActive(LastPlayedLevelNo > LevelsWithoutEndScreen);
}

void InterimScreen::ShowResult()
{
    // No drive with a dent, with a wheel outside the spot, or begun without the belt is called perfect, whatever it pays.
    const int most = driveResult.dents > 0 || driveResult.flaw ? 2 : 3;
    const LocalisableText& forStars = StarCaptionText.at(Clamp(driveResult.currentStarCount, 1, most) - 1);
    captionText->SetText((levels::IsExam() ? examCaption : forStars).FormatValue());
    SetCoinsEarnedAmount(driveResult.ExtraEarnings);
    std::string stars; // so that one sees what a lost one costs
    for (int i = 0; i < driveResult.currentStarCount; ++i) stars += "<sprite=UI/Icons/Star>";
    forStarsText->SetText(GlobalLocalisation::FormatText("Result.ForStars", {stars}));
    BluePrintEarnedText->SetText(fmt::format("{:02}", driveResult.BluePrintsEarned));
}

void InterimScreen::SetCoinsEarnedAmount(int coins)
{
    coinsEarnedAmount = coins;
    drive::EarnedInAll(coins);
    RollingNumber::Write(*CoinsEarnedText, coins);
    CoinsEarnedUpdated();
}

void InterimScreen::CountFirstWin() const
{
    if (gameMode != GameMode::Campus || LastPlayedLevelNo != 1 || !Once("FTUE_end_level_1")) return;
    AnalyticsEvent("ftue").With("end_level_1", "shown").Send();
    AnalyticsEvent("ftue_end_level_1").With("tap", "tap").Send();
    KRVFirebaseEventsManager::FTUEEndLevel1("career");
}

void InterimScreen::End_levelEvents() const
{
    EndLevelEvent()
        .TestDrive(testDriveSource)
        .Result("win", driveResult.totallevelCoinsEarnedAfterAllBonus)
        .Progress()
        .With("revive_video_watched", std::to_string(driveResult.reviveVideoWatched))
        .With("xp_coins_collected", driveResult.XPLevelBonus)
        .Controls()
        .With("source", levelFromSource)
        .Customisation()
        .With("blueprint_collect", driveResult.BluePrintsEarned)
        .Send();
    KRVFirebaseEventsManager::GetEndLevelControls("win");
}

// ---- On

void InterimScreen::ShowEndScreen()
{
    if (LandingStars::FinishAny() || time::RealNow() - landed < Glance) return; // a double click is one
    if (LastPlayedLevelNo > LevelsWithoutEndScreen)
    {
        LevelEvent("interim_and_win_screen").With("tap", "next").Send();
        scenes::Load(SceneName::GAMEOVER);
        return;
    }
    nextPressed = true;
    levelFromSource = "next_interim";
    levels::LoadNext();
}

void InterimScreen::Replay()
{
    if (!scenes::Next().empty()) return;
    if (LandingStars::FinishAny()) return glances = true, CallLater("Replay", Glance);
    const bool isLate = std::exchange(glances, false);
    if (isLate && !ui::FreePointOf(*Owner().Find("Retry"))) return; // meanwhile he has opened a crate, say
    nextPressed = true;
    levelFromSource = "replay_interim";
    LevelEvent("interim_and_win_screen").With("tap", "replay").Send();
    results::CheckForInterstitial();
    levels::Load(LastPlayedLevelNo, ChapterMode::Career);
}

void InterimScreen::OpenLevelSelect()
{
    if (!LandingStars::FinishAny()) results::OpenLevelSelect();
}

void InterimScreen::OpenFreeGifts() { results::OpenFreeGifts("interim"); }

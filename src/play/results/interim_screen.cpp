#include "play/results/interim_screen.h"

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
#include "play/results/landing_stars.h"
#include "play/results/ways_on.h"
#include "races/challenge_data.h"
#include "services/ad_helper.h"

using namespace KRVGameConstants;

SCENE_FIELDS(InterimScreen, team1, team2, captionText, CoinsEarnedText, forStarsText, BluePrintEarnedText,
             StarCaptionText, examCaption, bluePrintsPanel, CoinsEarnedUpdated, Coin_flipperPanel, two_X, three_X,
             twoX_titleImage, balck_two_X_sprite, double_coins_display, watch_vide_button, CoinsWonPanel,
             CoinsMultiplierPanel, challengePanel, rewardtext, rateUsPanel, FeedbackPanel, Scratch_Panel, offer, crates,
             licence)
SCENE_OPERATIONS(InterimScreen, StarsLanded, WatchVideoToMultiplyCoin, OfferTwice, StartLevel, RateGame,
                 RateUsPopupLater, RateUsPopupclose, FeedbackButton, ShowEndScreen, Replay, OpenLevelSelect,
                 OpenFreeGifts, ShouldShowRateUsPopup)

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
    ShowResult();
    levels::ReadAhead();
    CarUpsellManager::CountWin();
    KRVAdHelper::ToggleBanner(true);
    ShowingRateUsPopup();
    if (const int next = ChallengeData::TakeOpened())
        InviteToRace(next);
    else
        OfferCoins();
    opened(*this);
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
    if (licence) licence->ShowIfEarned();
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
    const char* paidFor = driveResult.bonusCoinsEarned > 0 ? "Result.ForStarsAndBonus" : "Result.ForStars";
    forStarsText->SetText(GlobalLocalisation::FormatText(paidFor, {stars}));
    BluePrintEarnedText->SetText(fmt::format("{:02}", driveResult.BluePrintsEarned));
}

void InterimScreen::SetCoinsEarnedAmount(int coins)
{
    coinsEarnedAmount = coins;
    drive::EarnedInAll(coins);
    RollingNumber::Write(*CoinsEarnedText, coins);
    CoinsEarnedUpdated();
}

// ---- On

void InterimScreen::ShowEndScreen()
{
    if (LandingStars::FinishAny() || time::RealNow() - landed < Glance) return; // a double click is one
    if (LastPlayedLevelNo > LevelsWithoutEndScreen || !levels::Next())
    {
        left("next");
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
    left("replay");
    results::CheckForInterstitial();
    levels::Load(LastPlayedLevelNo, ChapterMode::Career);
}

void InterimScreen::OpenLevelSelect()
{
    if (!LandingStars::FinishAny()) results::OpenLevelSelect();
}

void InterimScreen::OpenFreeGifts() { results::OpenFreeGifts("interim"); }

#include "play/results/game_over_panel.h"

#include "core/open_screens.h"
#include "core/state/device.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/net/http.h"
#include "framework/game/game_manager.h"
#include "framework/items/game_helper.h"
#include "framework/items/level.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/customise/car_options.h"
#include "garage/offers/car_upsell_system.h"
#include "garage/offers/first_offers.h"
#include "levels/level_data_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/results/car_upsell_popup.h"
#include "play/results/rewards_drive_manager.h"
#include "play/results/ways_on.h"
#include "rules/zones/judge.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;
using KRVFirebaseEventsManager::LevelEvent;

SCENE_FIELDS(GameOverPanel, NextLevelButton, ReplayLevelWin, ReplayLevelLoseButton, nextAfterLoss, passLater,
             NextLevelButtonText, ContinueButtonText, WinPanel, LosePanel, TripOverPanel, FeedbackPanel, LoseText,
             TripOverText, LoseMessage, FreeDriveLoseMessage, PedestrainLoseMessage, TrainsLoseMessage,
             RunWayRampLoseMessage, BrokenRule, examRules, LoseTitle, FirstLoseTitle, FirstLoseMessage, CarPanel,
             PoGoPanel, pogoRawImage, scratchCard)
SCENE_OPERATIONS(GameOverPanel, NextLevel, Replay, DriveOn, OpenHome, NextRace, OpenLevelSelect, OpenMoreGames,
                 MoregamesEvents, OpenFreeGifts, OpenSettings, FeedbackButton, SetupLeftPanel, OfferCars, Pogo,
                 PogoClose)

namespace
{

// Something for it that the player doesn't own yet.
bool HasNewLook(const std::string& name)
{
    const auto car = CarDynamicData::Find(name);
    if (!car) return false;
    const CarOptions options(car);
    return std::ranges::any_of(OptionKinds, [&](const OptionKind& each) {
        for (int i = 0; i < options.Count(each.kind); ++i)
            if (each.kind != CustomiseOptions::COLORS && !options.IsUnlocked(each.kind, i)) return true;
        return false;
    });
}

}

void GameOverPanel::OnCreate()
{
    Oldest::OnCreate();
    OpenScreens::Add(GameScreen::GameOver, *this);
    ThisDrive().Left();
    KRVAdHelper::ToggleBanner(true);
    if (!driveResult.Level_win_lose) results::FreeMemory();
    opening();
}

void GameOverPanel::OnStart()
{
    results::CheckForInterstitial();
    constexpr int BeforeScratchCards = 2; // lessons
    const bool isWon = driveResult.Level_win_lose, isLesson = ThisDrive().isLesson;
    if (scratchCard && isLesson)
        scratchCard->SetActive(CurrentLevelNumber() > BeforeScratchCards && !IsFirstLessonLost());
    if (!isWon && isLesson && nextAfterLoss)
    {
        NextLevelButton = nextAfterLoss;
        ReplayLevelWin = ReplayLevelLoseButton;
        const auto* lesson = GameManager::Instance()->Levels->Selected();
        if (passLater) passLater->SetActive(!lesson || lesson->StarsWon() == 0);
    }
    SetLocalisedTexts();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &GameOverPanel::LanguageChanged);

    const bool mayGoOn = isWon || !isLesson || levels::IsNextUnlocked();
    ShowButtons(mayGoOn, isLesson && mayGoOn, !mayGoOn);
    opened();
    if (!mayGoOn && levels::Next()) OpenNextLevelAfterLosses();
    car_turn::End(CarTurn::Tried);
    levels::ReadAhead();
    SetupRightPanel();
}

bool GameOverPanel::ShowsOwnCar(bool isWon, bool hasNewLook, bool isInterested, int turn)
{
    return isWon && hasNewLook && !isInterested && turn % 2 == 1;
}

bool GameOverPanel::IsFirstLessonLost() { return !driveResult.Level_win_lose && IsInFirstLessons(); }

void GameOverPanel::SetupRightPanel()
{
    if (const auto own = CarDynamicData::Find(CurrentCar)) KRVGameConstants::car = *own;
    if (IsFirstLessonLost()) return;
    first_offers::CountLevelEnd();
    static int UpsellType = 0; // wins since the game was started
    CarPanel->showsOwnCar = ShowsOwnCar(driveResult.Level_win_lose, HasNewLook(CurrentCar),
                                        CarUpsellSystem::isInterestShownInCarUpsell, UpsellType);
    if (driveResult.Level_win_lose) ++UpsellType;
    if (!CarPanel->showsOwnCar) first_offers::CarShown();
    CarPanel->Owner().SetActive(true);
}

void GameOverPanel::OfferCars()
{
    if (IsFirstLessonLost()) return;
    CarUpsellPopupUIHandler::ShowIfPossible(this, [this] { CarPanel->UpdateCarUpsellDisplayUI(); });
}

void GameOverPanel::ShowButtons(bool next, bool replayWon, bool replayLost) const
{
    NextLevelButton->Owner().SetActive(next);
    ReplayLevelLoseButton->Owner().SetActive(replayLost);
    if (replayWon || ReplayLevelWin != ReplayLevelLoseButton) ReplayLevelWin->Owner().SetActive(replayWon);
}

// A level that is too hard does not end the career.
void GameOverPanel::OpenNextLevelAfterLosses()
{
    LostLevelCount = LostLevelCount + 1;
    if (DynamicRetryCount == -1 || LostLevelCount < DynamicRetryCount) return;
    const preferences::Together opened;
    LostLevelCount = -1;
    GameHelper::ProcessCurrentLevelComplete();
    ShowButtons(true, true, false);
}

// ---- How it ended

void GameOverPanel::SetupLeftPanel()
{
    WinPanel->SetActive(driveResult.Level_win_lose);
    PoGoPanel->SetActive(driveResult.Level_win_lose && ShowPoGo()); // lies over it
    const bool isTrip = driveResult.losebyTime || ThisDrive().isEndless;
    const bool isGoodbye = isTrip && !driveResult.gameOverByPedestrian && !IsFirstLessonLost();
    if (!driveResult.Level_win_lose) SelectedInstructorMood = isGoodbye ? Mood::Happy : Mood::Calm;
    LosePanel->SetActive(!driveResult.Level_win_lose && !isTrip);
    LoseTitle->SetActive(!IsFirstLessonLost());
    FirstLoseTitle->SetActive(IsFirstLessonLost());
    LoseText->Owner().SetActive(!judge::hasLostLevel);
    BrokenRule->SetActive(judge::hasLostLevel && !levels::IsExam());
    examRules->SetActive(judge::hasLostLevel && levels::IsExam());
    TripOverPanel->SetActive(isTrip);
}

const LocalisableText& GameOverPanel::LossReason() const
{
    if (driveResult.gameOverByPedestrian) return PedestrainLoseMessage;
    if (driveResult.gameOverByTrains) return TrainsLoseMessage;
    if (driveResult.gameOverByBrakefailRunway) return RunWayRampLoseMessage;
    if (IsFirstLessonLost()) return FirstLoseMessage;
    return ThisDrive().isEndless ? FreeDriveLoseMessage : LoseMessage;
}

void GameOverPanel::SetLocalisedTexts()
{
    NextLevelButton->Owner().GetInChildren<Text>(true)->SetText(WayOn());
    for (const auto& text : {LoseText, TripOverText}) text->SetText(LossReason().GetValue());
}

void GameOverPanel::LanguageChanged()
{
    SetLocalisedTexts();
    CarPanel->UpdateCarUpsellDisplayUI();
}

// ---- The way on

// What the large button says of where NextLevel leads.
std::string GameOverPanel::WayOn() const
{
    const DriveKind& drive = ThisDrive();
    if (drive.LeadsOn()) return NextLevelButtonText.GetValue();
    return drive.menuName ? GlobalLocalisation::GetTextOrKey(drive.menuName) : ContinueButtonText.GetValue();
}

void GameOverPanel::NextLevel()
{
    if (!ThisDrive().LeadsOn()) return OpenHome();
    levelFromSource = driveResult.Level_win_lose ? "end_screen_win" : "end_screen_lose";
    if (!ThisDrive().isLesson) return levels::Load(levels::LastUnlocked(ChapterMode::Career), ChapterMode::Career);
    levels::LoadNext();
}

void GameOverPanel::Replay()
{
    levelFromSource = driveResult.Level_win_lose ? "replay_win" : "replay_lose";
    levels::Restart();
}

void GameOverPanel::DriveOn()
{
    const bool isAgain = ThisDrive().isEndless || ReplayLevelLoseButton->Owner().IsActive();
    if (isAgain || !NextLevelButton->Owner().IsActive()) return Replay();
    ThisDrive().LeadsOn() ? NextLevel() : RewardsDriveManager::NextLevel();
}

void GameOverPanel::OpenHome()
{
    if (const auto menu = ThisDrive().menu) MainMenuState = *menu;
    results::OpenMenu();
}

void GameOverPanel::NextRace() { results::OpenMenu(); }
void GameOverPanel::OpenLevelSelect() { results::OpenLevelSelect(); }
void GameOverPanel::OpenFreeGifts() { results::OpenFreeGifts("levelend"); }
void GameOverPanel::OpenMoreGames() { results::OpenMoreGames(); }
void GameOverPanel::OpenSettings() { scenes::Load("Settings"); }
void GameOverPanel::FeedbackButton() { results::OpenFeedback(*FeedbackPanel); }

void GameOverPanel::MoregamesEvents()
{
    LevelEvent("tap_more_games").With("source", "levelend").With("action", "tap").Send();
}

// ---- Another game

bool GameOverPanel::ShowPoGo()
{
    static Stored<bool> ShownLastTime{"pogoShown", false};
    const bool isDue = !ShownLastTime && CurrentLevelNumber() >= PogoStartLevel;
    ShownLastTime = isDue && otherGame.Show(*pogoRawImage);
    return ShownLastTime;
}

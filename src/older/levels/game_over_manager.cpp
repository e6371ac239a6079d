#include "older/levels/game_over_manager.h"

#include "core/once.h"
#include "core/state/drive_result.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "framework/game/game_manager.h"
#include "framework/items/game_helper.h"
#include "levels/level_data_manager.h"
#include "levels/show.h"
#include "older/levels/drives.h"
#include "play/level/end_level_event.h"
#include "play/results/ways_on.h"
#include "services/ad_helper.h"

SCENE_FIELDS(GameOverManager, WinPanel, LosePanel, MultiplayerPanel, WinStarText, WinMessageText, LoseText,
             WinStarMessages, WinMessages, LoseMessage, FreeDriveLoseMessage, PedestrainLoseMessage, TrainsLoseMessage,
             RunWayRampLoseMessage, NextLevelButton, ReplayLevelWin, ReplayLevelLoseButton, NextLevelButtonText,
             ContinueButtonText, FeedbackPanel, PoGoPanel, pogoRawImage, pogoButtonText, pogoClickURL, pogoType)
SCENE_NEEDS(GameOverManager, WinPanel, LosePanel, NextLevelButton, ReplayLevelWin, ReplayLevelLoseButton)
SCENE_OPERATIONS(GameOverManager, NextLevel, Replay, OpenLevelSelect, OpenHome, OpenMoreGames, OpenFreeGifts,
                 FeedbackButton, LoadPoGo, Pogo, PogoClose)

using namespace KRVGameConstants;

namespace
{

void Localise(const Ref<Text>& on, const LocalisableText& text)
{
    if (on) on->SetText(text.GetValue());
}

}

void GameOverManager::OnCreate()
{
    if (!instance) instance = this;
    older_drives::End(*this);
    if (gameMode != GameMode::Campus || CurrentLevelNumber() != 1 || !Once("FTUE_end_level_1")) return;
    AnalyticsEvent("ftue").With("end_level_1", "shown").SendWithNext();
    AnalyticsEvent("ftue_end_level_1").With("tap", "tap").SendWithNext();
}

void GameOverManager::OnStart()
{
    Show(PoGoPanel, false);
    if (PogoFrequency >= 1 && GamePlayCounter % PogoFrequency == 0) LoadPoGo();
    if (!PoGoPanel || !PoGoPanel->IsActive()) results::CheckForInterstitial();

    const bool isWon = driveResult.Level_win_lose;
    WinPanel->SetActive(isWon && !drive::IsRace());
    LosePanel->SetActive(!isWon && !drive::IsRace());
    Show(MultiplayerPanel, drive::IsRace());
    Localise(Ref(NextLevelButton->Owner().GetInChildren<Text>(true)),
             GameHelper::IsCurrentLevelLastInWorld() ? ContinueButtonText : NextLevelButtonText);
    ShowButtons(isWon, isWon, !isWon);
    if (!drive::IsRace()) isWon ? ShowWin() : ShowLoss();
}

void GameOverManager::ShowWin()
{
    const size_t stars = Clamp(driveResult.currentStarCount, 1, 3);
    if (stars <= WinStarMessages.size()) Localise(WinStarText, WinStarMessages[stars - 1]);
    if (stars <= WinMessages.size()) Localise(WinMessageText, WinMessages[stars - 1]);
}

void GameOverManager::ShowLoss()
{
    EndLevelEvent()
        .TestDrive()
        .Result("lose", driveResult.totallevelCoinsEarnedAfterAllBonus)
        .Progress()
        .With("revive_video_watched", driveResult.reviveVideoWatched)
        .With("xp_coins_collected", driveResult.XPLevelBonus)
        .Customisation()
        .With("blueprint_collect", driveResult.BluePrintsEarned)
        .Send();
    const bool isFreeDrive = gameMode == GameMode::Open_World;
    if (isFreeDrive)
    {
        const bool isOpen = Stored<bool>("IsFreeDriveUnlocked", false) ||
                            Stored<bool>(KeyOf(KEY_ISCHAPTERUNLOCKED, GameMode::Open_World), false);
        ShowButtons(false, false, isOpen);
    }
    else if (older_drives::HasLostOften())
    {
        const preferences::Together opened;
        GameHelper::ProcessCurrentLevelComplete();
        ShowButtons(true, true, false);
    }
    Localise(LoseText, driveResult.gameOverByPedestrian        ? PedestrainLoseMessage
                       : driveResult.gameOverByTrains          ? TrainsLoseMessage
                       : driveResult.gameOverByBrakefailRunway ? RunWayRampLoseMessage
                       : isFreeDrive                           ? FreeDriveLoseMessage
                                                               : LoseMessage);
}

void GameOverManager::ShowButtons(bool next, bool replayWon, bool replayLost) const
{
    NextLevelButton->Owner().SetActive(next);
    ReplayLevelWin->Owner().SetActive(replayWon);
    ReplayLevelLoseButton->Owner().SetActive(replayLost);
}

// ---- The way on

void GameOverManager::NextLevel()
{
    if (!GameHelper::IsCurrentLevelLastInWorld())
    {
        levelFromSource = driveResult.Level_win_lose ? "end_screen_win" : "end_screen_lose";
        return older_drives::Next();
    }
    switch (gameMode.Get())
    {
    case GameMode::Campus: gameMode = GameMode::Night; return PlayNextWorld();
    case GameMode::Night: gameMode = GameMode::Extreme; return PlayNextWorld();
    case GameMode::Extreme: gameMode = GameMode::Challenge; return OpenHome();
    case GameMode::Open_World: return OpenHome();
    default: return PlayNextWorld();
    }
}

// Each mode once had a world of its own. Where that is missing or locked, the player goes home.
void GameOverManager::PlayNextWorld()
{
    const int number = static_cast<int>(gameMode.Get()) + 1;
    const auto game = GameManager::Instance();
    const World* world = game->Worlds->GetItem(number);
    const bool isOpen = world && world->IsUnlocked && Stored<bool>(KeyOf(KEY_ISCHAPTERUNLOCKED, gameMode.Get()), false);
    if (!isOpen || number > std::ssize(game->WorldLevelNumbers)) return OpenHome();
    older_drives::Begin(scenes::Active()->name, 1, static_cast<ChapterMode>(number - 1));
}

void GameOverManager::Replay()
{
    levelFromSource = driveResult.Level_win_lose ? "replay_win" : "replay_lose";
    older_drives::Again();
}

void GameOverManager::OpenLevelSelect()
{
    if (gameMode == GameMode::Campus) MainMenuState = MENUSTATE::Campus_Menu;
    if (gameMode == GameMode::Open_World) MainMenuState = MENUSTATE::FreeDrive_Menu;
    scenes::Load(older_drives::levelSelect);
    results::CheckForInterstitial();
}

void GameOverManager::OpenHome() { results::OpenMenu(); }
void GameOverManager::OpenMoreGames() { results::OpenMoreGames(); }
void GameOverManager::OpenFreeGifts() { results::OpenFreeGifts("levelend"); }
void GameOverManager::FeedbackButton() { results::OpenFeedback(*FeedbackPanel); }

// ---- Another game

void GameOverManager::LoadPoGo()
{
    if (!PoGoPanel || !pogoRawImage || !otherGame.Show(*pogoRawImage)) return;
    if (pogoButtonText) pogoButtonText->SetText(GlobalLocalisation::GetTextOrKey("DOWNLOAD NOW"));
    pogoClickURL = otherGame.Link();
    pogoType = otherGame.Campaign();
    PoGoPanel->SetActive(true);
    KRVAdHelper::ToggleBanner(false);
}

void GameOverManager::PogoClose()
{
    Show(PoGoPanel, false);
    otherGame.Close();
}

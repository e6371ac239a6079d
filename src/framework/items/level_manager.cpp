#include "framework/items/level_manager.h"

#include "engine/core/time.h"
#include "framework/items/item_messages.h"

namespace framework
{

SCENE_FIELDS(LevelManager, AutoStart, ShowGameOverDialogDelay, GameOverWhenLivesIsZero, GameOverWhenHealthIsZero,
             GameOverWhenTargetTimeReached, GameWonWhenAllStarsGot, GameWonWhenTargetScoreReached,
             GameWonWhenTargetCoinsReached)
SCENE_OPERATIONS(LevelManager, Reset, StartLevel, EndLevel, PauseLevel, ResumeLevel, GameOver)

Level* LevelManager::Level() { return SelectedOf<framework::Level>(); }

void LevelManager::LeavePause()
{
    IsLevelPaused = false;
    time::Release(*this);
}

void LevelManager::Reset()
{
    LeavePause();
    IsLevelStarted = IsLevelFinished = false;
    if (framework::Level* level = Level())
    {
        level->SetCoins(0);
        level->SetScore(0);
        StartStarsWon = level->StarsWon();
    }
}

void LevelManager::OnStart()
{
    if (AutoStart) StartLevel();
}

void LevelManager::StartLevel()
{
    StartTime = time::Date();
    if (framework::Level* level = Level()) StartStarsWon = level->StarsWon();
    SecondsRunning = 0;
    IsLevelStarted = true;
    GameManager::SafeQueueMessage(LevelStartedMessage(Level()));
}

void LevelManager::EndLevel(bool won)
{
    IsLevelFinished = true;
    if (GameManager* game = GameManager::Instance())
    {
        ++game->TimesLevelsPlayed;
        ++game->TimesPlayedForRatingPrompt;
    }
    GameManager::SafeQueueMessage(LevelEndedMessage(Level(), won));
}

void LevelManager::PauseLevel(bool showPauseDialog, float timeScale)
{
    const bool wasPaused = std::exchange(IsLevelPaused, true);
    if (!wasPaused)
    {
        time::Hold(*this, timeScale);
        GameManager::SafeQueueMessage(LevelPausedMessage(Level()));
    }
    if (showPauseDialog && !PauseRequested.HasHandlers())
        log::Warning("The level is paused, and the scene has no pause window, or it is switched off");
    PauseRequested(showPauseDialog && !wasPaused);
}

void LevelManager::ResumeLevel()
{
    if (!IsLevelPaused) return;
    LeavePause();
    GameManager::SafeQueueMessage(LevelResumedMessage(Level()));
}

void LevelManager::GameOver(bool isWon, float showDialogDelay)
{
    if (!IsLevelRunning()) return;
    EndLevel(isWon);
    StartRoutine(RequestGameOverDialog(isWon, showDialogDelay));
}

Routine LevelManager::RequestGameOverDialog(bool isWon, float delay)
{
    co_await Seconds(delay);
    if (!GameOverDialogRequested.HasHandlers())
        log::Warning("The level is over, and the scene has no dialog that says so, or it is switched off");
    GameOverDialogRequested(isWon);
}

void LevelManager::OnFrame()
{
    if (!IsLevelRunning()) return;
    SecondsRunning += time::Delta();
    if (!Level()) return;
    if (IsLost())
        GameOver(false, ShowGameOverDialogDelay);
    else if (IsWon())
        GameOver(true, ShowGameOverDialogDelay);
}

bool LevelManager::IsLost() const
{
    const Player& player = *GameManager::Instance()->GetPlayer();
    return (GameOverWhenLivesIsZero && player.Lives() == 0) ||
           (GameOverWhenHealthIsZero && (player.Health() < 0 || Approximately(player.Health(), 0))) ||
           (GameOverWhenTargetTimeReached && SecondsRunning >= Level()->TimeTarget);
}

bool LevelManager::IsWon() const
{
    const framework::Level& level = *Level();
    const bool hasNewStars = level.StarsWon() != StartStarsWon;
    return (GameWonWhenAllStarsGot && hasNewStars && level.StarsWonCount() == level.StarTotalCount) ||
           (GameWonWhenTargetScoreReached && level.Score() >= level.ScoreTarget) ||
           (GameWonWhenTargetCoinsReached && level.Coins() >= level.CoinTarget);
}

}

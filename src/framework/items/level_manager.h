// Runs one level: starts it, keeps its time, pauses it, and ends it by the rules that are switched on.
#pragma once

#include "engine/core/event.h"
#include "framework/game/singleton.h"

#include <chrono>

namespace framework
{

class Level;

class LevelManager : public Singleton<LevelManager>
{
    COMPONENT(LevelManager)

public:
    bool AutoStart = false;
    float ShowGameOverDialogDelay = 0; // seconds of game time

    // What loses the level.
    bool GameOverWhenLivesIsZero = false, GameOverWhenHealthIsZero = false, GameOverWhenTargetTimeReached = false;
    // What wins it.
    bool GameWonWhenAllStarsGot = false, GameWonWhenTargetScoreReached = false, GameWonWhenTargetCoinsReached = false;

    std::chrono::system_clock::time_point StartTime;
    int StartStarsWon = 0; // the stars that the level had before
    float SecondsRunning = 0;
    bool IsLevelStarted = false, IsLevelFinished = false, IsLevelPaused = false;

    // The selected one; none outside a game.
    static framework::Level* Level();
    bool IsLevelRunning() const { return IsLevelStarted && !IsLevelFinished && !IsLevelPaused; }

    void Reset(); // for another run
    void StartLevel();
    void EndLevel(bool won = false);
    void PauseLevel(bool showPauseDialog = true, float timeScale = 0);
    void ResumeLevel();
    // Ends a running level, and asks for the game-over dialog after a while.
    void GameOver(bool isWon, float showDialogDelay = 0);

    // For the dialogs and the sound, which need not be there. Raised at every PauseLevel, with whether the
    // pause window is to open; and when the game-over dialog is to open, with whether the level is won.
    static inline Event<bool> PauseRequested;
    static inline Event<bool> GameOverDialogRequested;

protected:
    void GameSetup() override { Reset(); }
    void OnStart() override;
    void OnFrame() override;

private:
    void LeavePause();
    bool IsLost() const;
    bool IsWon() const;
    Routine RequestGameOverDialog(bool isWon, float delay);
};

}

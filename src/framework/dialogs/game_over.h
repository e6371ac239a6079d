// The summary of a finished level: won or lost, stars, time, coins, score, and what is left to the next one.
// LevelManager::GameOver opens it.
//
// It stands beside a DialogInstance and fills those of these children that it finds:
//
//     Won, Lost                  one of them is shown
//     AchievementText            a text
//     Stars/Star1 to Star3       each with the children Won and NotWon, and an Animator whose parameter IsNew is set for
//                                a star of this run
//     Stars/StarWon              shown where there is such a star
//     Time/TimeResult, Coins/CoinsResult, Score/ScoreResult, TargetCoins       texts
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "framework/game/singleton.h"
#include "framework/items/item_messages.h"

#include <chrono>
#include <string>

namespace framework
{

class GameOver : public Singleton<GameOver>
{
    COMPONENT(GameOver)

public:
    enum class CopyType { None, Always, OnWin };
    enum class ResetTimeScaleType { None, Close, OnDestroy };

    std::string LocalisationBase = "GameOver"; // begins the keys of its texts
    int TimesPlayedBeforeRatingPrompt = -1;    // at this count it asks for a rating too; -1: never
    bool ShowStars = true, ShowTime = true, ShowCoins = true, ShowScore = true;
    std::string ContinueScene = GameManager::MainMenuScene();
    CopyType UpdatePlayerScore = CopyType::None, UpdatePlayerCoins = CopyType::None; // with those of the level
    bool PauseWhenShown = false;
    float TimeScale = 1; // while it is shown and pauses
    ResetTimeScaleType ResetTimeScale = ResetTimeScaleType::Close;

    Ref<framework::DialogInstance> DialogInstance; // the one on the same object

    virtual void Show(bool isWon);
    virtual int GetNewStarsWon(); // in this run; bit n - 1 stands for star n
    void Continue();
    void Retry();
    void FacebookShare() {} // older templates have a button for it, and the game no such network

protected:
    void GameSetup() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowResult(Level& level, bool isWon);
    void ShowStarsOf(Level& level);
    void ShowTimeAndScore(const Level& level);
    double LevelTime() const; // seconds
    bool UpdateNeededCoins(const PlayerCoinsChangedMessage&);
    void ShowNeededCoins();

    Object* Child(std::string_view name, bool shown);
    void Write(std::string_view child, const std::string& text);
    std::string Text(std::string_view suffix, const TextParameters& parameters = {}) const;

    ListenerId coinsListener = 0;
};

}

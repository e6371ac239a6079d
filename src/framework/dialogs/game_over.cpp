#include "framework/dialogs/game_over.h"

#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "framework/buttons/ui_helper.h"
#include "framework/dialogs/game_feedback.h"
#include "framework/items/coin_wallet.h"
#include "framework/items/game_helper.h"
#include "framework/items/level_manager.h"
#include "framework/preferences/preferences_factory.h"
#include "platform/analytics.h"

#include <fmt/format.h>

namespace framework
{

using engine::Object;

SCENE_FIELDS(GameOver, LocalisationBase, TimesPlayedBeforeRatingPrompt, ShowStars, ShowTime, ShowCoins, ShowScore,
             ContinueScene, UpdatePlayerScore, UpdatePlayerCoins, PauseWhenShown, TimeScale, ResetTimeScale)
SCENE_OPERATIONS(GameOver, Show, Continue, Retry, FacebookShare)

void GameOver::GameSetup()
{
    DialogInstance = Get<framework::DialogInstance>();
    LevelManager::GameOverDialogRequested.Add(this, &GameOver::Show);
}

void GameOver::OnEnable() { coinsListener = GameManager::SafeAddListener(this, &GameOver::UpdateNeededCoins); }

void GameOver::OnDisable() { GameManager::SafeRemoveListener(std::exchange(coinsListener, 0)); }

// ---- Its parts

Object* GameOver::Child(std::string_view name, bool shown)
{
    Object* child = GameObjectHelper::GetChildNamedGameObject(Owner(), name, true);
    if (child) child->SetActive(shown);
    return child;
}

void GameOver::Write(std::string_view child, const std::string& text)
{
    UIHelper::SetTextOnChildGameObject(Owner(), child, text, true);
}

std::string GameOver::Text(std::string_view suffix, const TextParameters& parameters) const
{
    return LocalisableText::CreateLocalised(LocalisationBase + std::string(suffix)).FormatValue(parameters);
}

// ---- Showing it

void GameOver::Show(bool isWon)
{
    GameManager* game = GameManager::Instance();
    Level* level = LevelManager::Level();
    if (!level) return log::Warning("{}: there is no level that could be over", Owner().Path());

    auto isCopied = [isWon](CopyType type) { return type == CopyType::Always || (type == CopyType::OnWin && isWon); };
    {
        const PreferencesFactory::Together together; // what the level has paid, its stars, and what it opens
        if (isCopied(UpdatePlayerScore)) game->GetPlayer()->AddPoints(level->Score());
        if (isCopied(UpdatePlayerCoins)) coinWallet.UpdateCoinBalance(level->Coins());
        ShowResult(*level, isWon);
        game->GetPlayer()->UpdatePreferences();
        level->UpdatePreferences();
    }

    // What it isn't to reset lasts as long as the level.
    LevelManager* run = ResetTimeScale == ResetTimeScaleType::None ? LevelManager::Instance() : nullptr;
    if (PauseWhenShown) run ? time::Hold(*run, TimeScale) : time::Hold(*this, TimeScale);
    if (DialogInstance) DialogInstance->Show({});
    if (game->TimesPlayedForRatingPrompt == TimesPlayedBeforeRatingPrompt)
        GameFeedback::GameFeedbackAssumeTheyLikeOptional();
    platform::Analytics().Log("GameOver", {{"score", int64_t{level->Score()}},
                                           {"Coins", int64_t{level->Coins()}},
                                           {"time", LevelTime()},
                                           {"level", int64_t{level->Number}}});
}

void GameOver::ShowResult(Level& level, bool isWon)
{
    for (const char* never : {"GameWon", "WorldWon", "LevelWon"}) Child(never, false);
    Child("Lost", !isWon);
    Child("Won", isWon);
    if (isWon) GameHelper::ProcessCurrentLevelComplete();
    Write("AchievementText", Text(".Achievement", {level.Score(), level.Name()}));
    ShowStarsOf(level);
    ShowTimeAndScore(level);
    ShowNeededCoins();
}

void GameOver::ShowStarsOf(Level& level)
{
    Object* stars = Child("Stars", ShowStars);
    if (!ShowStars) return;
    const int newStars = GetNewStarsWon();
    level.SetStarsWon(level.StarsWon() | newStars);
    if (!stars) return;
    for (int number = 1; number <= 3; ++number)
        if (Object* star = GameObjectHelper::GetChildNamedGameObject(*stars, fmt::format("Star{}", number), true))
        {
            if (Object* won = star->Find("Won")) won->SetActive(level.IsStarWon(number));
            if (Object* notWon = star->Find("NotWon")) notWon->SetActive(!level.IsStarWon(number));
            if (auto* animator = star->Get<Animator>()) animator->SetBool("IsNew", newStars >> (number - 1) & 1);
        }
    Child("StarWon", newStars != 0);
}

int GameOver::GetNewStarsWon()
{
    const LevelManager* run = LevelManager::Instance();
    const Level* level = LevelManager::Level();
    return run && level ? level->StarsWon() & ~run->StartStarsWon : 0;
}

void GameOver::ShowTimeAndScore(const Level& level)
{
    const std::chrono::hh_mm_ss clock(std::chrono::seconds(static_cast<int>(LevelTime()))); // the hours don't show
    Child("Time", ShowTime);
    Write("TimeResult", fmt::format("{:02}.{:02}", clock.minutes().count(), clock.seconds().count()));

    Child("Coins", ShowCoins);
    Write("CoinsResult", std::to_string(level.Coins()));

    Child("Score", ShowScore);
    std::string score = Text(".ScoreResult", {std::to_string(level.Score())});
    if (level.HighScore() > level.OldHighScore()) score += "\n" + Text(".NewHighScore");
    Write("ScoreResult", score);
}

// As the player has seen it run: without the pauses.
double GameOver::LevelTime() const
{
    const LevelManager* run = LevelManager::Instance();
    return run ? run->SecondsRunning : 0;
}

bool GameOver::UpdateNeededCoins(const PlayerCoinsChangedMessage&)
{
    ShowNeededCoins();
    return true;
}

// What the player still lacks for the next level; nothing where none is left to unlock.
void GameOver::ShowNeededCoins()
{
    const GameManager* game = GameManager::Instance();
    const int needed = game && game->Levels ? game->Levels->ExtraCoinsNeededToUnlock(game->GetPlayer()->Coins()) : -1;
    Child("TargetCoins", needed >= 0);
    if (needed >= 0) Write("TargetCoins", Text(needed ? ".TargetCoins" : ".TargetCoinsGot", {needed}));
}

// ---- Leaving it

void GameOver::Continue()
{
    if (ResetTimeScale == ResetTimeScaleType::Close) time::Release(*this);
    GameManager::LoadSceneWithTransitions(ContinueScene);
}

void GameOver::Retry()
{
    if (ResetTimeScale == ResetTimeScaleType::Close) time::Release(*this);
    scenes::Load(scenes::Active()->name);
}

}

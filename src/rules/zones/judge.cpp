#include "rules/zones/judge.h"

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "rules/instructor/collectible_text.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"

namespace judge
{

void PayCoins(int coins) { ScoreManager::UpdateCoinBalance(coins); }

void PayPoints(int points)
{
    if (const auto text = CollectibleText::Instance()) text->PlayPointAnimation(points);
    ScoreManager::UpdatePlayerPointsBalance(points);
}

void CountEarned(int coins) { KRVGameConstants::CoinsEarned = KRVGameConstants::CoinsEarned + coins; }

void CountBrokenRule(const Component& zone)
{
    ++KRVGameConstants::driveResult.Player_noOfRulesNotFollowed;
    ruleBroken(zone);
}

bool HasHud() { return DrivingHud::Instance(); }

void Say(int coins, const Notice& notice)
{
    if (const auto hud = DrivingHud::Instance()) hud->ShowRewardPenaltyNotification(coins, notice);
}

void Instruct(Mood mood, const Notice& notice)
{
    KRVGameConstants::SelectedInstructorMood = mood == Mood::Happy ? "Happy" : "Stern";
    if (const auto hud = DrivingHud::Instance()) hud->ShowNotificationPanel(notice, false);
}

bool IsFreeDrive() { return KRVGameConstants::chapterMode == ChapterMode::FreeDrive; }

void LoseIfHealthIsGone()
{
    if (const auto hud = DrivingHud::Instance()) hud->UpdateDamage();
    const auto level = LevelController::Instance();
    if (level && level->currentDamage <= 0) level->currentGameState = AllGameStates::GAMELOSE;
}

void TakeAllHealth()
{
    if (const auto level = LevelController::Instance()) level->currentDamage = 0;
}

}

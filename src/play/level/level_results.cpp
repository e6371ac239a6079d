// What a win is worth: stars by the rules that were kept, coins by the stars, and which car was first in a race.

#include "core/state/city_level.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/level_tables.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "economy/currency.h"
#include "economy/score_manager.h"
#include "framework/game/game_manager.h"
#include "framework/items/level_manager.h"
#include "framework/items/player.h"
#include "play/level/game_play_manager.h"
#include "races/ai_stats.h"
#include "races/race_signs.h"
#include "rules/zones/judge.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/driving_hud.h"

using namespace KRVGameConstants;

// No lesson can be driven better: then each good drive counts for the star crate.
static bool HasAllStars()
{
    return chapterMode == ChapterMode::Career &&
           std::ranges::all_of(ManagerOf<framework::Level>()->Items,
                               [](const auto& lesson) { return lesson->IsStarWon(3); });
}

int GamePlayManager::StarCalculatorBasedOnRulesFollowed()
{
    drive::FollowedRules(std::max(totalNoOfRules - Player_noOfRulesNotFollowed(), 0));
    return judge::StarsLeft(judge::deeds.size());
}

void GamePlayManager::CalculateCoinsbasedOnStars()
{
    constexpr int WinsForVipCrate = 10;
    const int number = CurrentLevelNumber();
    framework::Level* level = LevelManager::Level();
    if (!level || !LevelTable<int>(chapterMode, "_star_1").Has(number)) return;

    const bool isFirstWin = level->StarsWonCount() == 0;
    if (!level->IsStarWon(driveResult.currentStarCount))
    {
        const int gain = driveResult.currentStarCount - level->StarsWonCount();
        for (int star = 1; star <= driveResult.currentStarCount; ++star) level->StarWon(star, true);
        LevelsWon = LevelsWon + 1;
        CollectedStars = CollectedStars + gain;
        PreviousStarCount_old = PreviousStarCount_old + gain;
        if (Counter* stars = SelectedOf<Player>()->GetCounter("Stars")) stars->Increase(gain);
        if (LevelsWon == WinsForVipCrate && VIP_rewardsCount < 1) VIP_rewardsCount = VIP_rewardsCount + 1;
    }
    else if (driveResult.currentStarCount == 3 && HasAllStars())
        LevelsWon = LevelsWon + 1;
    level->UpdatePreferences();

    const std::array<int, 3> scores{Star_one_score, Star_two_score, Star_three_score};
    const float multiplier = LevelTable<float>(chapterMode, "_multiplier").Of(number, 1);
    const bool paysBonus = level->isBonusLevel && isFirstWin && multiplier > 0; // the whole of it has been promised
    const float bonus = paysBonus ? static_cast<float>(level->CoinTarget) / multiplier : 0;
    drive::EarnedCoins(scores[driveResult.currentStarCount - 1], static_cast<int>(std::nearbyint(bonus)), multiplier);
    PayOut({PriceOptions::COINS, driveResult.ExtraEarnings});
    CoinsEarned = CoinsEarned + driveResult.rewardedCoinsEarned;
    KRVFirebaseHelper::UserProperty("total_coins_earned", std::to_string(CoinsEarned));
    SelectedOf<Player>()->UpdatePreferences();
}

// Once all levels of one are won.
void GamePlayManager::UnlockNextDifficulty()
{
    const auto* level = dynamic_cast<CampusLevel*>(LevelManager::Level());
    if (!level) return;
    const auto [won, all] = neighbours.LevelsOfDifficulty(level->Difficulty);
    if (all < 1 || won < all) return;
    const auto next = static_cast<CAMPUSDIFFICULTY>(static_cast<int>(level->Difficulty) + 1);
    if (next <= CAMPUSDIFFICULTY::EXPERT && !IsDifficultyUnlocked(next))
    {
        IsDifficultyUnlocked(next) = true;
        drive::Opened(fmt::format("Difficulty{}", static_cast<int>(next)));
    }
    HandleAchievementUnlockingForDifficulty();
}

int GamePlayManager::RaceHealth() const
{
    return static_cast<int>(std::ceil(static_cast<float>(currentDamage) / static_cast<float>(maxDamage) * 4));
}

bool GamePlayManager::HasPointToLose() const
{
    const RaceDriver player = RaceDrivers().first;
    return player.points + player.health * HealthPoint >= player.mistakes;
}

// Nobody has less than nothing: the next rule that is kept counts.
void GamePlayManager::ForgiveDebt()
{
    const int owed = Player_noOfRulesNotFollowed() - forgiven;
    if (owed > 0) forgiven += std::max(owed - ScoreManager::GetPlayerPointsBalance() - RaceHealth() * HealthPoint, 0);
}

// A sign that is kept makes good for one that was missed, so two of them at the beginning don't decide a race.
void GamePlayManager::MakeGood()
{
    const int points = ScoreManager::GetPlayerPointsBalance();
    const auto missed = std::ranges::count_if(judge::deeds, [](const judge::Deed& deed) {
        return deed.rule == judge::Rule::Lights || deed.rule == judge::Rule::Stop;
    });
    if (points <= std::exchange(pointsBefore, points) || madeGood >= missed) return;
    ++madeGood;
    judge::Instruct(Mood::Happy, Notice::Of("Race.MadeGood"));
}

std::pair<RaceDriver, RaceDriver> GamePlayManager::RaceDrivers() const
{
    const int number = CurrentLevelNumber();
    const auto multiplier = [&](const char* table) {
        return LevelTable<float>(ChapterMode::Challenge, table).Of(number, 1);
    };
    // Each sign of the city pays, but a longer way is no better than the race's own.
    const int most = SeatBeltPoints + MultiplayerAICarFollowSigns::PointsOfAll();
    const auto rival = AIStats::Instance();
    return {{.points = std::min(ScoreManager::GetPlayerPointsBalance() + madeGood * RoadSignsPoints, most),
             .mistakes = std::max(Player_noOfRulesNotFollowed() - forgiven - madeGood, 0),
             .health = RaceHealth(),
             .multiplier = multiplier("_player_multiplier"),
             .finish = driveResult.PlayerFinishTime},
            {.points = ScoreManager::GetAIPointsBalance(),
             .health = rival ? rival->CurrentHealth() : 0,
             .multiplier = multiplier("_ai_multiplier"),
             .finish = driveResult.AIFinishTime}};
}

// A crash decides the race, whatever the points.
RaceOutcome GamePlayManager::DecideRace() const
{
    if (driveResult.gameOverByPedestrian || driveResult.gameOverByTrains || driveResult.gameOverByDamage)
        return {ScoreManager::GetPlayerPointsBalance(), ScoreManager::GetAIPointsBalance()};
    // An opponent that is still on the way gets the points of the signs ahead, too. Else speeding would win.
    auto [player, opponent] = RaceDrivers();
    opponent.points += MultiplayerAICarFollowSigns::PointsAhead();
    RaceOutcome race = ::DecideRace(player, opponent, HealthPoint);
    const auto hud = DrivingHud::Instance();
    if (hud && (hud->winLevelPressed || hud->LoseLevelPressed)) race.isWon = hud->winLevelPressed;
    return race;
}

void GamePlayManager::StoreRace(const RaceOutcome& race)
{
    ScoreManager::SetPlayerPointsBalance(race.playerPoints);
    ScoreManager::SetAIPointsBalance(race.opponentPoints);
    drive::Ended(race.isWon, race.isDecidedByTime);
    const auto [player, opponent] = RaceDrivers();
    drive::RacedCars(player.health * HealthPoint, opponent.health * HealthPoint);
    Stored<bool>("M_L_" + std::to_string(CurrentLevelNumber()) + "_Win", false) = race.isWon;
}

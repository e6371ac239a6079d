// The wallet, and purchases that go through it.

#include "core/state/progress.h"
#include "economy/score_manager.h"
#include "engine/storage/preferences.h"
#include "engine/storage/save_state.h"
#include "platform/game_services.h"
#include "platform/services.h"
#include "support/game_test.h"
#include "support/killed_after_payment.h"

using namespace framework;
namespace preferences = engine::preferences;

namespace
{

constexpr const char* Counters = R"({"type": "GameConfiguration", "PlayerCounterConfiguration": [
    {"Name": "Coins", "Save": "Always"}, {"Name": "BluePrints", "Save": "Always"}, {"Name": "AIPoints", "Save": "Always"},
    {"Name": "Lives"}, {"Name": "Health"}, {"Name": "Score"}]})";
constexpr const char* Levels =
    R"("LevelSetupMode": "Automatic", "LevelUnlockMode": "Coins", "CoinsToUnlockLevels": 20)";

class WalletTest : public GameTest
{
protected:
    WalletTest() { Write("resources/GameConfiguration.asset.json", Counters); }
};

class Achievements : public platform::GameService
{
public:
    std::vector<std::string> unlocked;
    bool IsSignedIn() const override { return true; }
    void SignIn(std::function<void(bool)>) override {}
    void UnlockAchievement(std::string_view id, std::function<void(bool)>) override { unlocked.emplace_back(id); }
    void ShowAchievements() override {}
    void ShowLeaderboard(std::string_view) override {}
};

}

TEST_F(WalletTest, BalancesAreStoredAtOnceAndNeverBelowZero)
{
    GameManager& game = Start();
    ScoreManager::SetCoinBalance(50);
    ScoreManager::UpdateCoinBalance(30);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 80);
    EXPECT_EQ(game.GetPlayer()->Coins(), 80);
    EXPECT_EQ(preferences::GetInt("P0.TotalCoins"), 80);
    ScoreManager::UpdateCoinBalance(-200);
    EXPECT_EQ(preferences::GetInt("coinbalance", -1), 0);
    preferences::SetInt("coinbalance", 40); // what is stored counts, whatever the player's counter says
    ScoreManager::UpdateCoinBalance(5);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 45);
    ScoreManager::UpdateAIPointsBalance(3);
    EXPECT_EQ(ScoreManager::GetAIPointsBalance(), 3);

    // A player without the counter keeps what is stored.
    preferences::SetInt("keybalance", 7);
    engine::log::Capture log;
    ScoreManager::UpdateKeysBalance(5);
    EXPECT_EQ(ScoreManager::GetKeysBalance(), 7);
    EXPECT_TRUE(log.Contains("has no counter \"Keys\""));
}

TEST_F(WalletTest, KeepsWhatIsGivenToThePlayerDirectly)
{
    Start();
    ScoreManager::SetCoinBalance(50); // leaves the player's own record behind
    Player& player = *Start().GetPlayer();
    EXPECT_EQ(player.Coins(), 50);
    player.AddCoins(5);
    player.GetCounter("BluePrints")->Set(3);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 55);
    Start();
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 55);
    EXPECT_EQ(ScoreManager::GetBluePrintsBalance(), 3);
}

TEST_F(WalletTest, WhatADamagedSaveHasLostComesFromThePlayersCounter)
{
    Start();
    ScoreManager::SetCoinBalance(50);
    ScoreManager::UpdateCoinBalance(5);
    preferences::Delete("coinbalance");
    preferences::SetInt(preferences::WereBroken, 1);
    EXPECT_EQ(Start().GetPlayer()->Coins(), 55);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 55);
}

TEST_F(WalletTest, ACollectorOfBluePrintsIsRewarded)
{
    Start();
    platform::Instead<platform::GameService, Achievements> achievements;
    ScoreManager::SetBluePrintsBalance(30);
    ScoreManager::UpdateBluePrintBalance(-11);
    EXPECT_TRUE(achievements.unlocked.empty());
    ScoreManager::UpdateBluePrintBalance(1);
    EXPECT_EQ(achievements.unlocked, std::vector<std::string>{KRVGameConstants::ACH_Blueprint_collector});
}

TEST_F(WalletTest, APurchaseIsPaidOnceAndSurvives)
{
    GameManager& game = Start(Levels);
    ScoreManager::SetCoinBalance(50);
    Level& level = *game.Levels->GetItem(4);
    KilledAfterPayment killed;
    EXPECT_TRUE(game.Levels->Purchase(level));
    EXPECT_FALSE(game.Levels->Purchase(level)); // a second tap
    game.Levels->GetItem(5)->ValueToUnlock = 31;
    EXPECT_FALSE(game.Levels->Purchase(*game.Levels->GetItem(5)));
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 30);

    GameManager& next = Start(Levels);
    EXPECT_TRUE(next.Levels->GetItem(4)->IsUnlocked);
    EXPECT_FALSE(next.Levels->GetItem(5)->IsUnlocked);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 30);
    EXPECT_EQ(next.GetPlayer()->Coins(), 30);

    killed.Restart(); // neither is paid nor unlocked
    EXPECT_FALSE(Start(Levels).Levels->GetItem(4)->IsUnlocked);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 50);
}

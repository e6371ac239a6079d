// Game items, their managers, and what is stored of them.

#include "engine/storage/preferences.h"
#include "framework/items/game_helper.h"
#include "framework/items/game_item_context.h"
#include "support/game_test.h"

#include <nlohmann/json.hpp>

using namespace framework;
namespace preferences = engine::preferences;

namespace
{

// Members of the game manager's settings without their braces, as Start takes them. No number of
// levels is given, so the default holds.
constexpr const char* TenLevels = R"("LevelSetupMode": "Automatic", "LevelUnlockMode": "Completion")";
// Both ends of a range belong to it, and the numbers run on from world to world: the second world
// begins with level 4, not with 1.
constexpr const char* TwoWorlds = R"("WorldSetupMode": "Automatic", "NumberOfAutoCreatedWorlds": 2,
    "WorldUnlockMode": "Completion", "LevelSetupMode": "Automatic", "LevelUnlockMode": "Completion",
    "WorldLevelNumbers": [{"Min": 1, "Max": 3}, {"Min": 4, "Max": 5}])";

class GameItemTest : public GameTest
{
};

// Stands for a class that a game adds itself. Once registered, a resource can name it as its type
// and fill Stages by name; the default of 1 differs from the 4 in the files, so a value that was
// not read shows.
class RallyLevel : public Level
{
    SCENE_CLASS(RallyLevel)

public:
    int Stages = 1;
};
SCENE_FIELDS(RallyLevel, Stages)

std::vector<int> Numbers(const auto& items)
{
    std::vector<int> numbers;
    for (auto& item : items) numbers.push_back(item->Number);
    return numbers;
}
using Ints = std::vector<int>;

}

// Starts the game twice over the same preferences: the first run changes and saves, the second has
// to find it all again. Keys with P0 belong to the first player, while those that begin with L3
// are shared by all players.
TEST_F(GameItemTest, StateIsStoredForThePlayer)
{
    GameManager& game = Start(TenLevels);
    Level& level = *game.Levels->GetItem(3);
    EXPECT_EQ(level.Name(), "Level 3");
    EXPECT_EQ(level.Description(), "L3.Desc");
    EXPECT_FALSE(level.IsUnlocked);
    level.IsUnlocked = true;
    // Stars are bits, not a count: 5 is binary 101, the first and the third star, which is why two
    // are counted after the restart.
    level.SetStarsWon(5);
    // The score goes up to 120 and back to 100. The high score keeps the peak, so 120 is stored.
    level.AddPoints(120);
    level.RemovePoints(20);
    EXPECT_EQ(level.Score(), 100);
    level.TimeBest = 42.5f;
    level.HighScoreLocalPlayers = 300;
    level.HighScoreLocalPlayersPlayerNumber = 1;
    // IsUnlocked and the best values are plain fields, so it takes this call to bring them into
    // the preferences. The player is saved separately below.
    level.UpdatePreferences();
    game.GetPlayer()->SetCustomName("Ann");
    game.GetPlayer()->SetSetting("Town", "Oslo");
    game.GetPlayer()->MaximumLevel = 7;
    game.GetPlayer()->SetLives(2);
    game.GetPlayer()->UpdatePreferences();
    EXPECT_EQ(preferences::GetInt("P0.L3.IsU"), 1);
    EXPECT_EQ(preferences::GetInt("P0.L3.SW"), 5);
    EXPECT_EQ(preferences::GetInt("P0.L3.HS"), 120);
    EXPECT_EQ(preferences::GetInt("L3.HSLP"), 300); // of all players
    EXPECT_EQ(preferences::GetInt("L3.HSLPN"), 1);
    EXPECT_EQ(preferences::GetInt("P0.MaxLevel"), 7);

    GameManager& next = Start(TenLevels);
    Level& again = *next.Levels->GetItem(3);
    EXPECT_TRUE(again.IsUnlocked);
    EXPECT_EQ(again.StarsWonCount(), 2);
    EXPECT_EQ(again.Score(), 0); // of a run
    EXPECT_EQ(again.HighScore(), 120);
    EXPECT_EQ(again.HighScoreLocalPlayers, 300);
    EXPECT_EQ(again.HighScoreLocalPlayersPlayerNumber, 1);
    EXPECT_EQ(again.TimeBest, 42.5f);
    EXPECT_EQ(next.GetPlayer()->CustomName(), "Ann");
    EXPECT_EQ(next.GetPlayer()->GetSetting("Town", "nowhere"), "Oslo");
    EXPECT_EQ(next.GetPlayer()->MaximumLevel, 7);
    EXPECT_EQ(next.GetPlayer()->Lives(), 2);
    // The two lives saved belong to the player and leave the configured default alone.
    EXPECT_EQ(next.DefaultLives(), 3);

    again.IsUnlocked = false;
    again.UpdatePreferences();
    // Locked is stored as a missing key, not as 0, so an item that was never saved and one locked
    // again read the same.
    EXPECT_FALSE(preferences::Has("P0.L3.IsU"));
}

TEST_F(GameItemTest, ResourcesDescribeItemsAndMayBeOfTheGamesOwnClasses)
{
    // This list leaves out the counters for score and progress, which the end of the test relies
    // on.
    Write("resources/GameConfiguration.asset.json",
          R"({"type": "GameConfiguration", "LevelCounterConfiguration":
        [{"Name": "Coins"}, {"Name": "Fuel", "IntDefault": 9, "IntMaximum": 10}]})");
    Write("resources/Level/Level_1.asset.json",
          R"({"type": "RallyLevel", "StartUnlocked": true, "mode": "Night", "Stages": 4,
        "LocalisableName": "Old town",
        "Variables": {"IntVariables": [{"Tag": "Laps", "DefaultValue": 3}]}})");
    engine::log::Capture log;
    // Two levels but one resource: level 2 has to be made from defaults.
    GameManager& game = Start(R"("LevelSetupMode": "FromResources", "NumberOfAutoCreatedLevels": 2)");
    Level& level = *game.Levels->GetItem(1);
    EXPECT_EQ(level.Name(), "Old town");
    EXPECT_EQ(level.mode, GameMode::Night);
    EXPECT_EQ(dynamic_cast<RallyLevel&>(level).Stages, 4);
    EXPECT_EQ(level.Variables.GetInt("Laps")->Value, 3);
    // A level open from the start also counts its unlock animation as shown, so none is played for
    // it.
    EXPECT_TRUE(level.IsUnlocked && level.IsUnlockedAnimationShown);
    EXPECT_EQ(level.GetCounter("Fuel")->IntAmount(), 9);
    EXPECT_FALSE(game.Levels->GetItem(2)->IsUnlocked); // no resource: 10 coins
    EXPECT_EQ(game.Levels->GetItem(2)->ValueToUnlock, 10);

    // Texts are kept once loaded, so they are cleared before the new file can be seen, and again
    // afterwards to keep this file's text out of later lookups. The placeholder gets the item's
    // number.
    GlobalLocalisation::Clear();
    Write("resources/Localisation.csv", "KEY,English\nLevel.Name,Lesson {0}\n");
    EXPECT_EQ(game.Levels->GetItem(2)->Name(), "Lesson 2");
    GlobalLocalisation::Clear();

    // The message is there before Progress is first called here, so it comes from setting the game
    // up. Afterwards a missing counter reads as 0, and adding points to it must do no harm.
    EXPECT_TRUE(log.Contains("Level 1 has no counter \"Progress\""));
    EXPECT_EQ(level.Progress(), 0);
    EXPECT_EQ(level.Score(), 0);
    level.AddPoints(5);
    EXPECT_EQ(level.GetCounter("Wings"), nullptr);
}

TEST_F(GameItemTest, AGameKeepsFilesOfItsOwnAboutAnItem)
{
    // Comments are allowed in these files, so the one behind the closing brace must not make the
    // file unreadable.
    Write("resources/Level/Level_2.json", R"({"bends": [3, 5]} // of the road)");
    Write("resources/Level/Level_GameData_2.json", "{");
    Write("resources/Level/Level_2_Extension.asset.json", R"({"type": "RallyLevel", "Stages": 4})");
    GameManager& game = Start(TenLevels);
    const Level& level = *game.Levels->GetItem(2);
    EXPECT_EQ(level.LoadJsonData()["bends"][1], 5);
    EXPECT_EQ(level.GetExtension<RallyLevel>()->Stages, 4);
    // An extension of another class gives null, the same answer as no extension at all, so a
    // caller checks for both at once.
    EXPECT_EQ(level.GetExtension<GameConfiguration>(), nullptr); // of another class
    // The capture begins after the start and still gets the message, so the file is read when it
    // is asked for. A broken file and an absent one both give null, but the broken one is logged.
    engine::log::Capture log;
    EXPECT_TRUE(level.LoadJsonGameData().is_null());
    EXPECT_TRUE(log.Contains("Level/Level_GameData_2 is broken"));
    EXPECT_TRUE(game.Levels->GetItem(3)->LoadJsonData().is_null());
    EXPECT_EQ(game.Levels->GetItem(3)->GetExtension<RallyLevel>(), nullptr);
}

// Each listener turns its message into a short text, and the whole list is compared at the end.
// That checks the order too, and that a change to the same value sends nothing.
TEST_F(GameItemTest, ChangesAreTold)
{
    GameManager& game = Start(TenLevels);
    std::vector<std::string> told;
    auto& bus = *GameManager::GetMessenger();
    auto note = [&](std::string text) {
        told.push_back(std::move(text));
        return true;
    };
    bus.AddListener<LivesChangedMessage>(&game, [&](auto& m) { return note(fmt::format("lives {}", m.New)); });
    bus.AddListener<CounterIntAmountChangedMessage>(&game, [&](auto& m) {
        return note(fmt::format("{} {}", m.GameItem->GetCounter(m.Identifier)->Configuration.Name, m.New));
    });
    bus.AddListener<LevelScoreChangedMessage>(
        &game, [&](auto& m) { return note(fmt::format("level {} score {}", m.Item->Number, m.New)); });
    bus.AddListener<StarsWonMessage>(&game, [&](auto& m) { return note(fmt::format("stars {}<{}", m.New, m.Old)); });
    bus.AddListener<GameWonMessage>(&game, [&](auto&) { return note("won"); });
    bus.AddListener<LevelChangedMessage>(
        &game, [&](auto& m) { return note(fmt::format("selected {}<{}", m.New->Number, m.Old->Number)); });

    Level& level = *game.Levels->GetItem(2);
    // One call, two messages: the player's own and that of the counter behind the lives. Points on
    // a level do the same with the score.
    game.GetPlayer()->SetLives(2);
    level.AddPoints(10);
    level.SetStarsWon(1);
    // Adds the second star to the first, so the bits go from 1 to 3. The repeat changes no bit and
    // is not told.
    level.StarWon(2, true);
    level.StarWon(2, true);
    game.GetPlayer()->SetIsGameWon(true);
    game.GetPlayer()->SetIsGameWon(true);
    game.Levels->SetSelected(2);
    game.Levels->SetSelected(2);
    // There is no level 99, so the selection becomes null without a message. The listener reads
    // the number of both levels and could not take a null.
    game.Levels->SetSelected(99);
    // Gives messages that wait for the next frame their chance to arrive before the list is
    // compared.
    Frames(1);
    EXPECT_EQ(told, (std::vector<std::string>{"lives 2", "Lives 2", "level 2 score 10", "Score 10", "stars 1<0",
                                              "stars 3<1", "won", "selected 2<1"}));
    EXPECT_EQ(game.Levels->Selected(), nullptr);
}

TEST_F(GameItemTest, TheSelectionIsRememberedAndSavingThePlayerKeepsIt)
{
    GameManager& game = Start(TenLevels);
    EXPECT_EQ(game.Levels->Selected()->Number, 1);
    EXPECT_EQ(game.Levels->GetPreviousItem(), nullptr);
    // At the first level there is nothing before it and the selection stays on 1, so the next step
    // lands on 2.
    game.Levels->SelectPrevious();
    game.Levels->SelectNext();
    EXPECT_EQ(preferences::GetInt("P0.SelectedLevel"), 2);
    // The player shares the prefix P0 with the selection, so saving the player must not write an
    // old value over it.
    game.GetPlayer()->UpdatePreferences();
    EXPECT_EQ(Start(TenLevels).Levels->Selected()->Number, 2);

    GameManager& two = Start(R"("PlayerCount": 2, "LevelSetupMode": "Automatic")");
    two.SetPlayerByNumber(1);
    // Players are numbered from 0, so 1 is the second of two. A number without a player is refused
    // and the current one stays.
    two.SetPlayerByNumber(7);
    EXPECT_EQ(two.GetPlayer()->Number, 1);
    EXPECT_EQ(preferences::GetInt("SelectedPlayer"), 1);
    // The second player is remembered and has chosen no level yet. Getting 1 shows that the 2
    // stored for the first player is not taken over.
    EXPECT_EQ(Start(R"("PlayerCount": 2, "LevelSetupMode": "Automatic")").Levels->Selected()->Number, 1);
}

TEST_F(GameItemTest, WorldsHaveTheirOwnLevels)
{
    GameManager& game = Start(TwoWorlds);
    // The game's Levels are those of the selected world; the other world's are reached through the
    // world itself.
    EXPECT_EQ(Numbers(game.Levels->Items), (Ints{1, 2, 3}));
    EXPECT_EQ(Numbers(game.Worlds->GetItem(2)->Levels->Items), (Ints{4, 5}));
    game.Levels->Items[0]->SetStarsWon(3);
    // The value 3 gives two stars. The value 15 has four bits set, of which three count, so the
    // world's total is 2 + 3 = 5.
    game.Levels->Items[2]->SetStarsWon(7 + 8); // the fourth star is none of the three
    EXPECT_EQ(game.Worlds->Selected()->LevelStarCountTotal(), 5);
    game.Levels->SetSelected(3);
    // Selecting a world exchanges the game's Levels, so the next line selects in world 2. Each
    // world has to keep its own choice: back in world 1 and after a restart it is still level 3.
    game.SelectWorld(2);
    game.Levels->SetSelected(5);
    game.SelectWorld(1);
    EXPECT_EQ(Start(TwoWorlds).Levels->Selected()->Number, 3) << "forgotten after a visit to another world";
    GameManager::Instance()->SelectWorld(2);
    EXPECT_EQ(Numbers(Start(TwoWorlds).Levels->Items), (Ints{4, 5}));

    engine::log::Capture log;
    EXPECT_TRUE(Start(R"("PlayerSetupMode": "Specified")").GetPlayer());
    EXPECT_TRUE(log.Contains("Player 'Specified' setup mode is not currently implemented"));
    // The older setting still creates levels without a LevelSetupMode, and the log names its
    // replacement.
    EXPECT_EQ(Start(R"("AutoCreateLevels": true, "NumberOfAutoCreatedLevels": 2)").Levels->Items.size(), 2u);
    EXPECT_TRUE(log.Contains("AutoCreateLevel property is replaced"));
    GameManager& incomplete = Start(R"("WorldSetupMode": "Automatic", "NumberOfAutoCreatedWorlds": 2,
        "LevelSetupMode": "Automatic", "WorldLevelNumbers": [{"Min": 1, "Max": 3}])");
    EXPECT_TRUE(log.Contains("World 2 gets no levels"));
    // World 2 is still selected from the visit above, so the game's Levels are the ones that got
    // no range. The list exists and is empty, which spares callers a null check.
    EXPECT_TRUE(incomplete.Levels->Items.empty());
}

// Levels 1 and 3 are made from the master and get 60, while level 2 is listed by number and gets
// 90 from its own resource. The first is open although neither file says so.
TEST_F(GameItemTest, AMasterLevelIsCopiedButForItsOverrides)
{
    Write("resources/Master.asset.json", R"({"type": "Level", "TimeTarget": 60})");
    Write("resources/Special.asset.json", R"({"type": "Level", "TimeTarget": 90})");
    GameManager& game = Start(R"("LevelSetupMode": "MasterWithOverrides", "NumberOfAutoCreatedLevels": 3,
        "LevelMaster": "Master", "NumberedLevelReferences": [{"Number": 2, "GameItemReference": "Special"}])");
    std::vector<float> targets;
    for (auto& level : game.Levels->Items) targets.push_back(level->TimeTarget);
    EXPECT_EQ(targets, (std::vector<float>{60, 90, 60}));
    EXPECT_TRUE(game.Levels->Items[0]->IsUnlocked);
}

TEST_F(GameItemTest, FindsWhatCoinsCanUnlock)
{
    using Mode = IBaseGameItemManager::UnlockModeType;
    GameManager& game = Start(R"("LevelSetupMode": "Automatic", "LevelUnlockMode": "Coins", "CoinsToUnlockLevels": 20,
        "NumberOfAutoCreatedLevels": 5)");
    auto& levels = *game.Levels;
    EXPECT_EQ(preferences::GetInt("P0.L1.IsU"), 1); // the first is free
    // Prices are now 30 for level 2, 20 for levels 3 and 4, and 50 for level 5. The cheapest
    // locked one sets the minimum: with 5 coins 15 are missing, with 25 none. A price equal to the
    // coins counts as affordable, so 30 coins reach level 2.
    levels.GetItem(2)->ValueToUnlock = 30;
    levels.GetItem(5)->ValueToUnlock = 50;
    EXPECT_EQ(levels.MinimumCoinsNeededToUnlock(), 20);
    EXPECT_EQ(levels.ExtraCoinsNeededToUnlock(5), 15);
    EXPECT_EQ(levels.ExtraCoinsNeededToUnlock(25), 0);
    EXPECT_EQ(Numbers(levels.CoinUnlockableItems(30)), (Ints{2, 3, 4}));

    EXPECT_TRUE(levels.CanTryCoinUnlocking(Mode::RandomLocked, 25));
    // The mode decides what 25 coins are good for: a random draw can take level 3 or 4 for 20, but
    // the next in order costs 30.
    EXPECT_FALSE(levels.CanTryCoinUnlocking(Mode::NextLocked, 25)); // level 2 is next
    EXPECT_EQ(levels.GetItemToTryCoinUnlocking(Mode::NextLocked, 30)->Number, 2);
    std::set<int> drawn;
    // The draw is random, so a set gathers what can come up. With three equally likely items,
    // fifty draws miss one of them about five times in a billion.
    for (int i = 0; i < 50; ++i) drawn.insert(levels.GetItemToTryCoinUnlocking(Mode::RandomLocked, 100)->Number);
    EXPECT_EQ(drawn, (std::set<int>{2, 3, 4}));

    levels.GetItem(2)->IsUnlocked = true;
    drawn.clear();
    for (int i = 0; i < 50; ++i) drawn.insert(levels.GetItemToTryCoinUnlocking(Mode::RandomAll, 30, 1, 2)->Number);
    EXPECT_EQ(drawn, (std::set<int>{2, 3}));
    for (auto& level : levels.Items) level->IsUnlocked = true;
    // With nothing left to unlock the answer is -1, which keeps it apart from 0, where the coins
    // are already enough. The search for an item gives null then.
    EXPECT_EQ(levels.ExtraCoinsNeededToUnlock(5), -1);
    EXPECT_FALSE(levels.HasMoreLockedCoinUnlockableItems());
    EXPECT_EQ(levels.GetItemToTryCoinUnlocking(Mode::RandomLocked, 100), nullptr);
}

TEST_F(GameItemTest, AWonLevelOpensWhatComesNext)
{
    GameManager& game = Start(TwoWorlds);
    // Level 1 is selected after the start. Winning it opens level 2 and saves that at once,
    // without a call to UpdatePreferences here.
    GameHelper::ProcessCurrentLevelComplete();
    EXPECT_TRUE(game.Levels->GetItem(2)->IsUnlocked);
    EXPECT_EQ(preferences::GetInt("Last_unlocked_lvl"), 2);
    EXPECT_EQ(preferences::GetInt("P0.L2.IsU"), 1);

    game.Levels->SetSelected(3);
    EXPECT_TRUE(GameHelper::IsCurrentLevelLastInWorld());
    EXPECT_FALSE(GameHelper::IsCurrentLevelLastInGame());
    EXPECT_FALSE(GameHelper::IsNextWorldUnlocked());
    // Level 3 ends its world, so the win opens world 2 instead of a level in this one. That is why
    // the last unlocked level stays at 2.
    GameHelper::ProcessCurrentLevelComplete();
    EXPECT_TRUE(GameHelper::IsNextWorldUnlocked());
    EXPECT_EQ(preferences::GetInt("Last_unlocked_lvl"), 2);

    game.SelectWorld(2);
    // Clears the selection, as in the test of the messages. Being in the last world is not enough
    // to win the game; the last level has to be the one completed.
    game.Levels->SetSelected(99);
    GameHelper::ProcessCurrentLevelComplete(); // without a level nothing is won
    EXPECT_FALSE(game.GetPlayer()->IsGameWon());
    game.Levels->SetSelected(5);
    GameHelper::ProcessCurrentLevelComplete();
    EXPECT_TRUE(game.GetPlayer()->IsGameWon());
    EXPECT_EQ(preferences::GetInt("P0.IsGameWon"), 1);
}

namespace
{
// The least a context needs: the base finds the item by mode, and this class says in which manager
// to look. Number answers -1 when there is no item, so the tests need no null checks.
class LevelContext : public GameItemContextBase
{
    COMPONENT(LevelContext)

public:
    // Has to be called before the item is first asked for, because a found item is kept. Returns
    // the component so that it can follow the call that adds it.
    LevelContext* From(GameItemContext::ContextModeType mode, int number = 0)
    {
        Context.ContextMode = mode;
        Context.Number = number;
        return this;
    }
    IBaseGameItemManager* GetIBaseGameItemManager() const override { return GameManager::Instance()->Levels.get(); }
    int Number() { return GameItem() ? GameItem()->Number : -1; }
};
}

TEST_F(GameItemTest, ComponentsFindTheirItem)
{
    using enum GameItemContext::ContextModeType;
    GameManager& game = Start(TenLevels);
    auto add = [] { return &engine::CreateObject("Context").Add<LevelContext>(); };
    LevelContext* selected = add();
    LevelContext* numbered = add()->From(ByNumber, 4);
    game.Levels->SetSelected(5);
    EXPECT_EQ(selected->Number(), 5);
    EXPECT_EQ(numbered->Number(), 4);
    numbered->Context.Number = 6;
    // Had the item been looked up anew, this would be 6. A later change of the number has no
    // effect.
    EXPECT_EQ(numbered->Number(), 4); // it has found its item

    engine::Object& original = engine::CreateObject("Button");
    original.Add<LevelContext>().From(FromLoop);
    std::vector<LevelContext*> made;
    for (auto& level : game.Levels->Items)
        game.Levels->CreateFor(*level, [&] { made.push_back(engine::Instantiate(original).Get<LevelContext>()); });
    EXPECT_EQ(made[2]->Number(), 3);
    EXPECT_EQ(original.Get<LevelContext>()->Number(), -1);

    LevelContext* a = add()->From(Reference);
    LevelContext* b = add()->From(Reference);
    // Without a target a reference reports its own mode. With one, the chain is followed to its
    // end: a leads to b, b to the selected level, so the mode is Selected and the number 5.
    EXPECT_EQ(a->Context.GetReferencedContextMode(), Reference);
    a->Context.ReferencedGameItemContextBase = b;
    b->Context.ReferencedGameItemContextBase = selected;
    EXPECT_EQ(a->Number(), 5);
    EXPECT_EQ(a->Context.GetReferencedContextMode(), Selected);
    engine::log::Capture log;
    // Now a leads to b and b back to a. The search has to notice this instead of running on
    // without end, and gives no item. It also shows that a did not hold on to the 5 it found
    // through its reference.
    b->Context.ReferencedGameItemContextBase = a;
    EXPECT_EQ(a->Number(), -1);
    EXPECT_TRUE(log.Contains("lead in a circle"));
}

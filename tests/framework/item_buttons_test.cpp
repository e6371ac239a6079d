// Buttons for levels and worlds: what they show, how they sell, and the lists that make them.

#include "economy/score_manager.h"
#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/buttons/create_game_item_buttons.h"
#include "framework/buttons/level_button.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/items/generic_game_item_manager.h"
#include "framework/items/level_manager.h"
#include "framework/utilities/game_object_helper.h"
#include "support/game_test.h"

using namespace framework;
using engine::Object;

namespace
{

// The usual settings of Open(): four levels at 20 coins apiece. It is the inside of a JSON object,
// without the outer braces.
constexpr const char* ForSale =
    R"("LevelSetupMode": "Automatic", "LevelUnlockMode": "Coins", "CoinsToUnlockLevels": 20, "NumberOfAutoCreatedLevels": 4)";

// The constructor lays out the files that a game reads, Open() starts the game and fills a list
// with buttons, and the static helpers find buttons, levels and dialogs afresh at every call. That
// matters because Open() may run several times in a test, and pointers from before would belong to
// the previous game or scene. A test that needs another template must write it before Open().
class ItemButtonTest : public GameTest
{
protected:
    ItemButtonTest()
    {
        Write("resources/GameConfiguration.asset.json", R"({"type": "GameConfiguration",
            "PlayerCounterConfiguration": [{"Name": "Coins", "Save": "Always"}, {"Name": "Lives"}, {"Name": "Health"}]})");
        // The unlocking texts have no German column. In the question {0} becomes the name of the
        // level and {2} its price, so level 2 asks "Bridge for 20?".
        Write("resources/Localisation.csv", "KEY,English,German\nL2.Name,Bridge,Brücke\n"
                                            "Level.Unlock.Title,Buy\nLevel.Unlock.Confirm.Text1,{0} for {2}?\n");
        Write("resources/Dialog/GeneralMessage.template.json", R"({"name": "Message",
            "components": [{"type": "DialogInstance"}], "children": [{"name": "Window", "active": false, "children": [
                {"name": "ph_Title", "components": [{"type": "Text"}]}, {"name": "ph_Text", "components": [{"type": "Text"}]},
                {"name": "OkButton"}, {"name": "CancelButton"}]}]})");
        // The order of the children is the order in which Shown() lists them. Highlight starts
        // inactive, and there are parts for stars 1 and 3 but none for star 2.
        Write("resources/LevelButton.template.json", R"({"name": "LevelButton",
            "components": [{"type": "Button"}, {"type": "LevelButton"}], "children": [
                {"name": "Name", "components": [{"type": "Text"}]},
                {"name": "Lock"}, {"name": "Highlight", "active": false}, {"name": "StarsWon"},
                {"name": "HighScore", "children": [{"name": "HighScoreText", "components": [{"type": "Text"}]}]},
                {"name": "ValueToUnlock", "children": [{"name": "ValueToUnlockAmount", "components": [{"type": "Text"}]}]},
                {"name": "Star1Won"}, {"name": "Star1NotWon"}, {"name": "Star3Won"}, {"name": "Star3NotWon"}]})");
        // The localisation is static and outlives a single test, so texts from an earlier one are
        // dropped here.
        GlobalLocalisation::Clear();
    }

    // A game whose levels stand as buttons below "Levels".
    void Open(const std::string& list = "", const std::string& settings = ForSale)
    {
        // A second call in the same test works as a restart: what was saved, such as coins and the
        // selected level, is still there, and what was merely set on an object is not.
        Start(settings);
        GlobalLocalisation::SetLanguage("English");
        // The text in `list` goes inside the component's JSON object after "Prefab", so it must
        // begin with a comma, as in `, "ClickToUnlock": true`.
        WriteScene("Menu", R"({"name": "Dialogs", "components": [{"type": "DialogManager"}]}, {"name": "Levels",
            "components": [{"type": "CreateLevelButtons", "Prefab": "template:LevelButton")" +
                               list + "}]}");
        LoadScene("Menu");
        Frames(1);
    }
    // Relies on the buttons standing in the order of their levels, from number 1: level 2 is child
    // 1. The list must be filled already.
    static Object& ButtonOf(int level) { return *engine::FindObject("Levels")->Children()[level - 1]; }
    static void Tap(int level) { ButtonOf(level).Get<engine::Button>()->Click(); }
    // The parts that a player sees on it.
    static std::string Shown(int level)
    {
        std::string parts;
        // Looks at the direct children alone, so HighScoreText is not listed, but HighScore is.
        for (Object* part : ButtonOf(level).Children())
            if (part->IsActive()) parts += (parts.empty() ? "" : " ") + part->name;
        return parts;
    }
    static std::string Read(Object& below, const char* name)
    {
        return GameObjectHelper::GetChildComponentOnNamedGameObject<engine::Text>(below, name, true)->text;
    }
    static Level& LevelOf(int number) { return *GameManager::Instance()->Levels->GetItem(number); }
    static DialogInstance* Dialog()
    {
        // Dialogs that exist without being shown are passed over, so nullptr means that the player
        // sees none.
        for (auto* dialog : engine::FindComponents<DialogInstance>())
            if (dialog->IsShown) return dialog;
        return nullptr;
    }
};

}

TEST_F(ItemButtonTest, ShowsTheLevel)
{
    Open();
    // The stars are bits, the lowest for star 1: 0b100 is the third star alone, hence Star1NotWon
    // beside Star3Won below.
    LevelOf(3).SetStarsWon(0b100);
    // The second flag says that the unlocking has been shown, so the button has no opening left to
    // play.
    LevelOf(3).IsUnlocked = LevelOf(3).IsUnlockedAnimationShown = true;
    LevelOf(3).SetScore(70);
    LevelOf(4).IsUnlocked = LevelOf(4).IsUnlockedAnimationShown = true;
    LevelOf(4).mode = GameMode::Challenge;
    // The buttons exist by now, so they have to follow a change of language and not just read it
    // at the start.
    GlobalLocalisation::SetLanguage("German");
    Frames(1);
    EXPECT_EQ(Shown(2), "Name Lock ValueToUnlock Star1NotWon Star3NotWon");
    EXPECT_EQ(Read(ButtonOf(2), "Name"), "BRÜCKE");
    EXPECT_EQ(Read(ButtonOf(2), "ValueToUnlockAmount"), "x20");
    EXPECT_EQ(Shown(3), "Name StarsWon HighScore Star1NotWon Star3Won");
    EXPECT_EQ(Read(ButtonOf(3), "HighScoreText"), "70");
    // Differs from level 3 by the missing StarsWon: a challenge hides that part, though the single
    // star parts stay.
    EXPECT_EQ(Shown(4), "Name HighScore Star1NotWon Star3NotWon");
}

TEST_F(ItemButtonTest, ThePriceTellsWhetherThereIsEnough)
{
    // Coins are saved, so the balance set before Open() is the one that the new game starts with.
    ScoreManager::SetCoinBalance(0);
    Open();
    auto color = [] {
        return GameObjectHelper::GetChildComponentOnNamedGameObject<engine::Text>(ButtonOf(2), "ValueToUnlockAmount",
                                                                                  true)
            ->color;
    };
    // The colour is remembered and compared instead of being written down here, so the test holds
    // for whatever colours the button uses.
    const engine::Color tooFew = color();
    // Exactly the price counts as enough, and 19 below is one short, which checks both sides of
    // the limit.
    ScoreManager::SetCoinBalance(20);
    Frames(1);
    EXPECT_NE(color(), tooFew);
    ScoreManager::SetCoinBalance(19);
    Frames(1);
    EXPECT_EQ(color(), tooFew);
}

TEST_F(ItemButtonTest, ATapSelectsAndLoads)
{
    Open();
    WriteScene("Game", "");
    // The default mode refuses a locked level, so the selection stays at level 1.
    Tap(2); // is locked
    Frames(2);
    EXPECT_EQ(LevelManager::Level()->Number, 1);
    LevelOf(2).IsUnlocked = true;
    Tap(2);
    // The choice is in the preferences right after the tap, before a frame has passed and the
    // scene has changed.
    EXPECT_EQ(engine::preferences::GetInt("P0.SelectedLevel"), 2);
    Frames(2);
    EXPECT_TRUE(engine::scenes::IsLoaded("Game"));

    // In the mode "Select" a tap marks a level even while it is locked.
    Open(R"(, "SelectionMode": "Select", "ClickUnlockedSceneToLoad": "Level_{0}")");
    // The selection was saved and comes back as the highlight. The unlocking was set on the old
    // object, and the test never called UpdatePreferences for it, so the lock is there again.
    EXPECT_EQ(Shown(2), "Name Lock Highlight ValueToUnlock Star1NotWon Star3NotWon");
    Tap(3);
    EXPECT_EQ(LevelManager::Level()->Number, 3); // though it is locked
    EXPECT_TRUE(Shown(3).find("Highlight") != std::string::npos && Shown(2).find("Highlight") == std::string::npos);
}

TEST_F(ItemButtonTest, SellsALevelAfterAsking)
{
    Open(R"(, "ClickToUnlock": true)");
    // The question is switched on at the finished buttons, which Open() has made by now.
    for (Object* button : engine::FindObject("Levels")->Children())
        button->Get<LevelButton>()->ShowConfirmWindow = true;
    // Enough for exactly one level, so the second purchase further down must fail.
    ScoreManager::SetCoinBalance(20);
    Tap(2);
    ASSERT_TRUE(Dialog());
    EXPECT_EQ(Read(Dialog()->Owner(), "ph_Title"), "Buy");
    EXPECT_EQ(Read(Dialog()->Owner(), "ph_Text"), "Bridge for 20?");
    // Refusing closes the question and leaves the level locked.
    Dialog()->DoneCancel();
    EXPECT_FALSE(Dialog() || LevelOf(2).IsUnlocked);

    Tap(2);
    Dialog()->DoneOk();
    ASSERT_TRUE(Dialog()); // tells what has been bought
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
    EXPECT_TRUE(Shown(2).find("Lock") != std::string::npos); // it opens when the player can see it
    Dialog()->DoneCancel();
    // Closing the second dialog is what lets the button change, and no frame is needed in between.
    EXPECT_EQ(Shown(2), "Name StarsWon HighScore Star1NotWon Star3NotWon");

    Tap(3); // there is nothing left
    ASSERT_TRUE(Dialog());
    // With a balance of 0 the tap still opens a dialog, but agreeing to it buys nothing and brings
    // up no other.
    Dialog()->DoneOk();
    EXPECT_FALSE(Dialog() || LevelOf(3).IsUnlocked);

    // After the restart both halves of the purchase must have been saved: the open level and the
    // spent coins.
    Open();
    EXPECT_TRUE(LevelOf(2).IsUnlocked);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
}

TEST_F(ItemButtonTest, ALevelThatWasUnlockedElsewhereShowsItOnce)
{
    // "Opening" has no way out, so an animator that once got "Unlock" still tells so frames later.
    Write("resources/Unlock.asset.json", R"({"type": "AnimatorController", "states": [{"name": "Locked",
        "next": [{"to": "Opening", "when": "Unlock"}]}, {"name": "Opening"}]})");
    // Replaces the template of the constructor. It has no Button, so Tap() cannot be used in this
    // test.
    Write("resources/LevelButton.template.json", R"({"name": "LevelButton", "components": [{"type": "LevelButton"},
        {"type": "Animator", "controller": "Unlock"}]})");
    auto states = [] {
        std::string states;
        for (auto* animator : engine::FindComponents<engine::Animator>())
            states += std::string(animator->State()) + " ";
        return states;
    };
    Open();
    // Unlocked without a button and then saved, so the next Open() finds an open level whose
    // opening nobody has seen.
    LevelOf(2).IsUnlocked = true;
    LevelOf(2).UpdatePreferences();
    Open();
    Frames(2);
    EXPECT_EQ(states(), "Locked Opening Locked Locked ");
    Open();
    Frames(2);
    // Level 2 is still unlocked. Its animator rests in "Locked" because the opening was played
    // last time and is not repeated.
    EXPECT_EQ(states(), "Locked Locked Locked Locked ");
}

TEST_F(ItemButtonTest, AWorldBringsItsLevels)
{
    // World 1 holds the levels 1 to 3 and world 2 the levels 4 and 5.
    Start(R"("WorldSetupMode": "Automatic", "NumberOfAutoCreatedWorlds": 2, "LevelSetupMode": "Automatic",
        "WorldLevelNumbers": [{"Min": 1, "Max": 3}, {"Min": 4, "Max": 5}])");
    GameManager& game = *GameManager::Instance();
    game.Worlds->GetItem(2)->IsUnlocked = true;
    WriteScene("Worlds", R"({"name": "Second", "components": [{"type": "Button"},
        {"type": "WorldButton", "Context": {"ContextMode": "ByNumber", "Number": 2}}]},
        {"name": "Level", "components": [{"type": "Text"}, {"type": "ShowLevelInfo", "Text": "{0}"}]},
        {"name": "Third", "components": [{"type": "Button"},
        {"type": "LevelButton", "Context": {"ContextMode": "ByNumber", "Number": 3}}]})");
    LoadScene("Worlds");
    const auto& level = *engine::FindObject("Level")->Get<engine::Text>();
    EXPECT_EQ(level.text, "1");
    engine::FindObject("Second")->Get<engine::Button>()->Click();
    EXPECT_EQ(game.Worlds->Selected()->Number, 2);
    // Choosing a world exchanges the list in game.Levels, so its first item is now level 4 and no
    // longer level 1.
    EXPECT_EQ(game.Levels->Items[0]->Number, 4);
    Frames(1);
    EXPECT_EQ(level.text, "4");
    // A new selection reaches the text at once, whereas the change of world above was given a
    // frame.
    game.Levels->SetSelected(5);
    EXPECT_EQ(level.text, "5");

    // Level 3 has to be fetched through its world, since game.Levels now belongs to the second
    // one.
    game.Worlds->GetItem(1)->Levels->GetItem(3)->IsUnlocked = true;
    engine::FindObject("Third")->Get<engine::Button>()->Click(); // still stands for a level of the first world
    // The button kept the item it got while world 1 was selected, and a click on it takes the game
    // back to that world.
    EXPECT_EQ(game.Worlds->Selected()->Number, 1);
    EXPECT_EQ(LevelManager::Level()->Number, 3);
}

namespace
{
// Begins disabled in the scene and counts the buttons of its first child when it gets enabled, so
// `found` tells how complete the list was at that moment. It stays 0 if that never happens.
class Scroller : public WaitsForItemButtons
{
    COMPONENT(Scroller)

public:
    size_t found = 0;

private:
    void OnEnable() override { found = Owner().Children()[0]->Children().size(); }
};
}

TEST_F(ItemButtonTest, ManyButtonsComeOverSeveralFrames)
{
    // One more than the 80 buttons that are expected after two frames, so a single button is left
    // over for later.
    Start(R"("LevelSetupMode": "Automatic", "NumberOfAutoCreatedLevels": 81)");
    WriteScene("Menu", R"({"name": "View", "components": [{"type": "Scroller", "enabled": false}], "children": [
        {"name": "Levels", "components": [{"type": "CreateLevelButtons", "Prefab": "template:LevelButton"}]}]})");
    engine::scenes::Load("Menu");
    Frames(2);
    Object& levels = *engine::FindObject("Levels");
    const auto& scroller = *levels.Parent()->Get<Scroller>();
    EXPECT_EQ(levels.Children().size(), 80u);
    // Nobody may enable it while a button is missing, or it would work with an incomplete list.
    EXPECT_FALSE(scroller.IsEnabled());
    // Interrupts the filling just before the last button. Once the list is active again it must go
    // on from there, neither stopping at 80 nor starting over.
    levels.SetActive(false); // somebody closes the list again
    Frames(2);
    levels.SetActive(true);
    Frames(2);
    EXPECT_EQ(scroller.found, 81u);
    // Index 80 is the last of 81 buttons, and its number shows that the interruption neither
    // skipped nor repeated a level.
    EXPECT_EQ(levels.Children()[80]->Get<LevelButton>()->GameItem()->Number, 81);
}

TEST_F(ItemButtonTest, GenericItemsHaveTheirPrice)
{
    Start();
    WriteScene("Extras",
               R"({"name": "Extras", "components": [{"type": "GenericGameItemManager", "AutoCreateItems": true,
        "NumberOfItems": 3, "UnlockMode": "Coins", "CoinsToUnlock": 15}]},
        {"name": "List", "components": [{"type": "CreateGenericGameItemButtons", "Prefab": "template:Extra"}]})");
    // The template has to be there before LoadScene(), as the list makes its buttons from it.
    Write("resources/Extra.template.json", R"({"name": "Extra", "components": [{"type": "GenericGameItemButton"}]})");
    LoadScene("Extras");
    Frames(1);
    std::vector<int> prices;
    for (Object* extra : engine::FindObject("List")->Children())
    {
        const GameItem& item = *extra->Get<GameItemButton>()->GameItem();
        // An unlocked item counts as 0, so three times 15 proves both the price and that every
        // item is still locked.
        prices.push_back(item.IsUnlocked ? 0 : item.ValueToUnlock);
    }
    EXPECT_EQ(prices, (std::vector<int>{15, 15, 15}));
}

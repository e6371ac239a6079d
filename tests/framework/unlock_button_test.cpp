// Buttons that spend coins on items: when they can be tapped, and what a tap costs.

#include "engine/ui/button.h"
#include "framework/buttons/unlock_game_item_button.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/items/coin_wallet.h"
#include "support/game_test.h"

using namespace framework;

namespace
{

class UnlockButtonTest : public GameTest
{
protected:
    using Mode = UnlockGameItemButton::UnlockModeType;

    UnlockButtonTest()
    {
        Write("resources/Dialog/GeneralMessage.template.json",
              R"({"name": "Dialog", "components": [{"type": "DialogInstance"}], "children": [{"name": "Window"}]})");
        // Level 1 is unlocked, levels 2 and 3 cost 10 coins each.
        Start(R"("LevelSetupMode": "Automatic", "NumberOfAutoCreatedLevels": 3, "LevelUnlockMode": "Coins")");
        engine::CreateObject("Dialogs").Add<DialogManager>();
    }
    UnlockGameItemButton& Add(Mode mode)
    {
        engine::Object& object = engine::CreateObject("Buy");
        object.SetActive(false);
        object.Add<engine::Button>();
        auto& button = dynamic_cast<UnlockGameItemButton&>(*object.Add(*engine::classes::Find("UnlockLevelButton")));
        button.UnlockMode = mode;
        object.SetActive(true);
        return button;
    }
    bool CanTap(UnlockGameItemButton& button)
    {
        Frames(1);
        return button.Get<engine::Button>()->interactable;
    }
    void Tap(UnlockGameItemButton& button)
    {
        Frames(1);
        button.Get<engine::Button>()->Click();
    }
    // Closes the dialog that is open.
    void Answer(DialogResultType result = DialogResultType::Ok)
    {
        ASSERT_EQ(DialogManager::Count(), 1);
        auto* dialog = engine::FindComponent<DialogInstance>();
        result == DialogResultType::Ok ? dialog->DoneOk() : dialog->DoneCancel();
        Frames(1);
    }
    static void GiveCoins(int coins) { coinWallet.UpdateCoinBalance(coins); }
    static int Coins() { return coinWallet.GetCoinBalance(); }
    static bool IsUnlocked(int level) { return GameManager::Instance()->Levels->GetItem(level)->IsUnlocked; }
};

}

TEST_F(UnlockButtonTest, BuysTheNextLockedLevelWhenItCanBePaid)
{
    auto& button = Add(Mode::NextLocked);
    EXPECT_FALSE(CanTap(button));
    button.DisableIfCanNotUnlock = false;
    EXPECT_TRUE(CanTap(button));
    Tap(button);
    Answer(); // there are too few coins
    EXPECT_FALSE(IsUnlocked(2));

    GiveCoins(25);
    button.DisableIfCanNotUnlock = button.ShowConfirmWindow = true;
    Tap(button);
    Answer(DialogResultType::Cancel);
    EXPECT_EQ(Coins(), 25);
    Tap(button);
    Answer();
    Answer();
    EXPECT_TRUE(IsUnlocked(2));
    EXPECT_EQ(Coins(), 15);

    button.ShowConfirmWindow = button.ShowUnlockWindow = false;
    Tap(button);
    EXPECT_TRUE(IsUnlocked(3));
    EXPECT_EQ(Coins(), 5);
    GiveCoins(100);
    EXPECT_FALSE(CanTap(button)); // nothing is left
    button.DisableIfCanNotUnlock = false;
    EXPECT_FALSE(CanTap(button));
}

TEST_F(UnlockButtonTest, BuysExactlyTheLevelOfItsNumber)
{
    auto& button = Add(Mode::ByNumber);
    button.Context.Number = 3;
    button.ShowUnlockWindow = false;
    EXPECT_FALSE(CanTap(button));
    GiveCoins(30);
    Tap(button);
    EXPECT_TRUE(IsUnlocked(3));
    EXPECT_FALSE(IsUnlocked(2));
    EXPECT_FALSE(CanTap(button));

    button.DisableIfCanNotUnlock = false; // level 2 is still to be had
    Tap(button);
    EXPECT_EQ(Coins(), 20) << "nobody pays twice for the level";
}

TEST_F(UnlockButtonTest, ChanceMayPickWhatIsUnlockedUntilItHasFailedTooOften)
{
    GiveCoins(100);
    GameManager& game = *GameManager::Instance();
    game.Levels->GetItem(2)->IsUnlocked = true;
    auto& button = Add(Mode::RandomAll); // of two candidates it picks the first
    button.MaxFailedUnlocks = 2;
    for (int failed = 1; failed <= 2; ++failed)
    {
        Tap(button);
        Answer();
        EXPECT_EQ(Coins(), 100 - 10 * failed);
        EXPECT_EQ(game.GetPlayer()->GetSetting<int>("Level.FailedUnlockAttempts"), failed);
        EXPECT_FALSE(IsUnlocked(3));
    }
    Tap(button);
    Answer();
    EXPECT_TRUE(IsUnlocked(3));
    EXPECT_EQ(game.GetPlayer()->GetSetting<int>("Level.FailedUnlockAttempts"), 0);
}

// A button that stands for one game item: it shows what there is to know, sells the item while it is locked,
// and selects and starts it afterwards.
//
// It fills those of these children that it finds:
//
//     Name                              a text
//     Sprite                            an image, for the game to fill: DisplayImage
//     Lock                              shown until the player has seen the item being unlocked
//     ValueToUnlock/ValueToUnlockAmount the price, a text; shown with the lock
//     HighScore/HighScoreText           a text, shown afterwards
//     Highlight                         shown on the selected item, in the mode Select
//
// Bought items are told to all buttons (IBaseGameItemManager::Unlocked), so that each shows them. Choosing a world brings its
// levels, and choosing a level its world.
#pragma once

#include "framework/buttons/item_dialog.h"
#include "framework/items/game_item_context.h"
#include "framework/items/item_messages.h"

#include <string>

namespace engine
{
class Image;
class Text;
}

namespace framework
{

class GameItemButton : public GameItemContextBaseRunnable
{
    COMPONENT(GameItemButton)

public:
    enum class SelectionModeType {
        ClickThrough, // a tap selects an unlocked item and loads its scene
        Select,       // a tap selects any item
    };

    bool LegacyDisplayMode = true; // off: the scene shows the item by other means
    SelectionModeType SelectionMode = SelectionModeType::ClickThrough;
    std::string ClickUnlockedSceneToLoad;                      // {0} is the number of the item; empty: none
    Color CoinColorCanUnlock{0, 1, 0, 1}, CoinColorCantUnlock; // of the price

    bool ClickToUnlock = false; // a tap on a locked item buys it
    bool ShowConfirmWindow = false, ShowUnlockWindow = true, ShowNotEnoughCoinsWindow = true;
    ItemDialog ConfirmDialog, UnlockDialog, NotEnoughCoinsDialog;

    Ref<Image> DisplayImage;

    GameItemButton();

    virtual void SetupDisplay();
    virtual void OnClick();

protected:
    virtual void ClickUnlocked();
    virtual void ClickLocked();
    // Shows that the item is unlocked now. An Animator beside the button does so with its trigger "Unlock".
    virtual void Unlock();

    void OnCreate() override;
    void OnStart() override;
    void RunMethod(bool) override { SetupDisplay(); }

    void SelectItem();                          // and remember it
    Object* Child(std::string_view name) const; // also one that is switched off

private:
    void OfferToUnlock();
    void ProcessUnlock();
    void UnlockIfGameItemMatches(framework::GameItem* item);
    void ShowPrice(const framework::GameItem& item);
    bool OnPlayerCoinsChanged(const PlayerCoinsChangedMessage& message);

    Ref<Object> highlight, lock, highScore, valueToUnlock;
    Ref<Text> valueToUnlockAmount;
};

}

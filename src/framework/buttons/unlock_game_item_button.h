// A button that spends the player's coins on a game item: on a certain one, on the next that is locked, or on one
// that chance picks. What chance picks may be unlocked already: then the coins are gone.
#pragma once

#include "framework/buttons/item_dialog.h"
#include "framework/items/game_item_context.h"

namespace framework
{

class UnlockGameItemButton : public GameItemContextBaseRunnable
{
    COMPONENT(UnlockGameItemButton)

public:
    enum class UnlockModeType {
        RandomAll,
        RandomLocked,
        NextLocked,
        // The item of the context, which is then in the mode of the same name.
        Selected,
        ByNumber,
        FromLoop,
        Reference
    };

    UnlockModeType UnlockMode = UnlockModeType::RandomAll;
    int MaxFailedUnlocks = 999;        // after so many picks of unlocked items in a row only locked ones are picked
    bool DisableIfCanNotUnlock = true; // off: it can be tapped while anything is locked, and says what is missing
    bool ShowConfirmWindow = false;
    bool ShowUnlockWindow = true; // with the result; without it failed picks are not counted
    ItemDialog CanNotUnlockDialog, ConfirmDialog, UnlockedDialog, AlreadyUnlockedDialog;

    UnlockGameItemButton();
    void Unlock(); // what a tap does

protected:
    using ManagerMode = IBaseGameItemManager::UnlockModeType;

    virtual void ProcessUnlock();
    void OnCreate() override;
    void OnFrame() override;
    void RunMethod(bool) override {}

private:
    ManagerMode Mode() const;
    bool CanBeTapped();
    void Pay();
    int FailedUnlocks() const; // stored for the player, and shared by all buttons for items of one kind
    void SetFailedUnlocks(int count) const;
    std::string Key(std::string_view name) const; // "Level.Unlock" for ".Unlock"

    Ref<framework::GameItem> picked;
};

}

// A button that spends the player's coins on a game item: on a certain one, on the next that is locked, or on one
// that chance picks. What chance picks may be unlocked already: then the coins are gone.
#pragma once

#include "framework/buttons/item_dialog.h"
#include "framework/items/character.h"
#include "framework/items/game_item_context.h"
#include "framework/items/generic_game_item.h"
#include "framework/items/generic_game_item_manager.h"
#include "framework/items/level.h"
#include "framework/items/world.h"

#include <string_view>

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
    virtual std::string_view Kind() const = 0; // "Level"
    virtual framework::GameItem* FirstLocked() const = 0;
    virtual bool CanTry(ManagerMode mode, int coins) const = 0;
    virtual framework::GameItem* Pick(ManagerMode mode, int coins, int failedUnlocks) const = 0;

private:
    void OnCreate() override;
    void OnFrame() override;
    void RunMethod(bool) override {}

    ManagerMode Mode() const;
    bool CanBeTapped();
    void ShowResult();
    int FailedUnlocks() const; // stored for the player, and shared by all buttons for items of one kind
    void SetFailedUnlocks(int count) const;

    engine::Ref<framework::GameItem> picked;
    bool wasUnlocked = false; // when it was picked
};

template <class T>
class UnlockButtonOf : public UnlockGameItemButton
{
public:
    IBaseGameItemManager* GetIBaseGameItemManager() const override { return ManagerOf<T>(); }

private:
    std::string_view Kind() const override { return T::Kind.IdentifierBase; }
    framework::GameItem* FirstLocked() const override
    {
        const auto* items = ManagerOf<T>();
        return items ? items->FirstCoinUnlockableItem() : nullptr;
    }
    bool CanTry(ManagerMode mode, int coins) const override
    {
        const auto* items = ManagerOf<T>();
        return items && items->CanTryCoinUnlocking(mode, coins);
    }
    framework::GameItem* Pick(ManagerMode mode, int coins, int failedUnlocks) const override
    {
        const auto* items = ManagerOf<T>();
        return items ? items->GetItemToTryCoinUnlocking(mode, coins, failedUnlocks, MaxFailedUnlocks) : nullptr;
    }
};

class UnlockLevelButton final : public UnlockButtonOf<Level>
{
    COMPONENT(UnlockLevelButton)
};
class UnlockWorldButton final : public UnlockButtonOf<World>
{
    COMPONENT(UnlockWorldButton)
};
class UnlockCharacterButton final : public UnlockButtonOf<Character>
{
    COMPONENT(UnlockCharacterButton)
};
class UnlockGenericGameItemButton final : public UnlockButtonOf<GenericGameItem>
{
    COMPONENT(UnlockGenericGameItemButton)
};

}

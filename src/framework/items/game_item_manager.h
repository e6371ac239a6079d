// Holds the items of one kind, in order, and knows which is selected.
//
//     LevelGameItemManager& levels = *GameManager::Instance()->Levels;
//     levels.SetSelected(4);                                 // told, and remembered for the player
//     for (auto& level : levels.Items) total += level->StarsWonCount();
#pragma once

#include "engine/core/event.h"
#include "framework/items/game_item.h"

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace framework
{

class Player;
class World;
class Level;
class Character;
class GenericGameItem;

// A resource that stands in for the master at one number.
template <class T>
struct NumberedGameItemReference
{
    int Number = 0;
    Ref<T> GameItemReference;
};
using NumberedLevelReference = NumberedGameItemReference<Level>;

// Any manager, for components that learn the kind of their item from the scene.
class IBaseGameItemManager
{
public:
    // How a coin unlock finds its item.
    enum class UnlockModeType { RandomAll, RandomLocked, NextLocked, GameItem };

    Event<framework::GameItem*, framework::GameItem*> SelectedChanged; // the old one, the new one
    Event<framework::GameItem*> Unlocked;                              // the player has bought this item, and knows

    virtual ~IBaseGameItemManager() = default;
    virtual std::string_view IdentifierBase() const = 0; // the kind of the items: "Level"
    virtual std::vector<framework::GameItem*> BaseItems() const = 0;
    virtual framework::GameItem* BaseGetItem(int number) const = 0;
    virtual framework::GameItem* BaseSelected() const = 0;
    virtual void BaseSetSelected(int number) = 0;

    // Components that `create` makes find this item through a context of FromLoop.
    void CreateFor(framework::GameItem& item, const std::function<void()>& create);
    framework::GameItem* BaseEnumeratorCurrent() const { return enumeratorCurrent; }

    // ---- Unlocking with coins: items that have a price and do not start unlocked

    static constexpr int AnyPrice = std::numeric_limits<int>::max();
    std::vector<framework::GameItem*> CoinUnlockableItems(int coins = AnyPrice, bool lockedOnly = true) const;
    framework::GameItem* FirstCoinUnlockableItem(int coins = AnyPrice, bool lockedOnly = true) const;
    bool HasMoreLockedCoinUnlockableItems() const { return FirstCoinUnlockableItem() != nullptr; }
    int MinimumCoinsNeededToUnlock() const;        // -1 where nothing is locked
    int ExtraCoinsNeededToUnlock(int coins) const; // the same
    bool CanTryCoinUnlocking(UnlockModeType mode, int coins) const;
    // After too many picks of unlocked items only locked ones are picked.
    framework::GameItem* GetItemToTryCoinUnlocking(UnlockModeType mode, int coins, int failedUnlockAttempts = 0,
                                                   int maxFailedUnlocks = 0) const;

    // Takes the price from the wallet, unlocks the item and saves both together, before listeners are told. False, and nothing
    // happens, where the item is unlocked already or the player has too few coins.
    static bool Purchase(framework::GameItem& item);

private:
    Ref<framework::GameItem> enumeratorCurrent;
};

template <class T>
class GameItemManager : public IBaseGameItemManager
{
public:
    // With a parent the selection is remembered for that item, else for the whole game.
    explicit GameItemManager(GameItem* parent = nullptr) : baseKey(parent ? parent->FullKey("") : "") {}

    std::vector<std::unique_ptr<T>> Items;

    // ---- Filling it, once. Numbers are inclusive.

    // From the resources Level/Level_1 and so on; a missing one costs 10 coins.
    void Load(int startNumber, int lastNumber);
    // Without resources. The first item is unlocked.
    void LoadAutomatic(int startNumber, int lastNumber, int valueToUnlock, bool unlockWithCompletion,
                       bool unlockWithCoins);
    // Copies of the master, numbered from 1, but for the numbers that have a reference of their own.
    void LoadMasterWithOverrides(int count, const T& master,
                                 const std::vector<NumberedGameItemReference<T>>& overrides);

    // ---- Finding items; none where there is no such

    T* GetItem(int number) const;
    T* GetNextItem(int number) const { return GetNeighbour(number, 1); }
    T* GetPreviousItem(int number) const { return GetNeighbour(number, -1); }
    T* GetNextItem() const { return selected ? GetNextItem(selected->Number) : nullptr; }
    T* GetPreviousItem() const { return selected ? GetPreviousItem(selected->Number) : nullptr; }

    // ---- The selected item. After an unknown number there is none; but there always is a player.

    T* Selected() const { return selected; }
    void SetSelected(T* item);
    void SetSelected(int number) { SetSelected(GetItem(number)); }
    void SelectNext();
    void SelectPrevious();

private:
    std::string_view IdentifierBase() const override;
    std::vector<framework::GameItem*> BaseItems() const override;
    framework::GameItem* BaseGetItem(int number) const override { return GetItem(number); }
    framework::GameItem* BaseSelected() const override;
    void BaseSetSelected(int number) override { SetSelected(number); }
    T* GetNeighbour(int number, int step) const;
    void Fill(int startNumber, int lastNumber, const std::function<std::unique_ptr<T>(int number)>& make);
    void UnlockFirst();
    std::string SelectedKey() const;

    T* selected = nullptr;
    std::string baseKey;
};

using PlayerGameItemManager = GameItemManager<Player>;
using WorldGameItemManager = GameItemManager<World>;
using LevelGameItemManager = GameItemManager<Level>;
using CharacterGameItemManager = GameItemManager<Character>;

// The manager of a kind in the running game; none before there is one. For components that are written once
// for all kinds.
template <class T>
GameItemManager<T>* ManagerOf();
template <>
PlayerGameItemManager* ManagerOf<Player>();
template <>
WorldGameItemManager* ManagerOf<World>();
template <>
LevelGameItemManager* ManagerOf<Level>();
template <>
CharacterGameItemManager* ManagerOf<Character>();

// The selected item of a kind; none outside a game.
template <class T>
T* SelectedOf()
{
    const GameItemManager<T>* items = ManagerOf<T>();
    return items ? items->Selected() : nullptr;
}

}

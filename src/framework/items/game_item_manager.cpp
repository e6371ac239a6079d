#include "framework/items/game_item_manager.h"

#include "engine/core/random.h"
#include "framework/game/game_manager.h"
#include "framework/items/character.h"
#include "framework/items/coin_wallet.h"
#include "framework/items/generic_game_item.h"
#include "framework/items/item_messages.h"
#include "framework/items/level.h"
#include "framework/items/player.h"
#include "framework/items/world.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

SCENE_FIELDS(Character)
SCENE_FIELDS(GenericGameItem)

// ---- filling

template <class T>
void GameItemManager<T>::Fill(int startNumber, int lastNumber,
                              const std::function<std::unique_ptr<T>(int number)>& make)
{
    // Players own themselves, all else belongs to the selected player.
    constexpr bool HasOwner = !std::is_same_v<T, Player>;
    Player* owner = HasOwner ? GameManager::Instance()->GetPlayer() : nullptr;
    for (int number = startNumber; number <= lastNumber; ++number)
    {
        T& item = *Items.emplace_back(make(number));
        item.Manager = this;
        item.Initialise(number, owner);
    }

    const int stored = HasOwner ? owner->GetSetting(SelectedKey(), -1) : PreferencesFactory::GetInt(SelectedKey(), -1);
    selected = GetItem(stored);
    if (!selected && !Items.empty()) selected = Items[0].get();
}

template <class T>
void GameItemManager<T>::Load(int startNumber, int lastNumber)
{
    Fill(startNumber, lastNumber, [](int number) {
        if (T* packaged = GameManager::LoadResource<T>(fmt::format("{0}/{0}_{1}", T::Kind.IdentifierBase, number)))
            return CopyOf(*packaged);
        auto item = std::make_unique<T>();
        item->ValueToUnlock = 10;
        return item;
    });
}

template <class T>
void GameItemManager<T>::LoadAutomatic(int startNumber, int lastNumber, int valueToUnlock, bool unlockWithCompletion,
                                       bool unlockWithCoins)
{
    Fill(startNumber, lastNumber, [&](int) {
        auto item = std::make_unique<T>();
        item->ValueToUnlock = valueToUnlock;
        item->UnlockWithCompletion = unlockWithCompletion;
        item->UnlockWithCoins = unlockWithCoins;
        return item;
    });
    UnlockFirst();
}

template <class T>
void GameItemManager<T>::LoadMasterWithOverrides(int count, const T& master,
                                                 const std::vector<NumberedGameItemReference<T>>& overrides)
{
    Fill(1, count, [&](int number) {
        auto own = std::ranges::find(overrides, number, &NumberedGameItemReference<T>::Number);
        return CopyOf(own != overrides.end() && own->GameItemReference ? *own->GameItemReference : master);
    });
    if (!overrides.empty() && overrides[0].Number != 1) UnlockFirst();
}

template <class T>
void GameItemManager<T>::UnlockFirst()
{
    if (Items.empty() || Items[0]->IsUnlocked) return;
    T& first = *Items[0];
    first.StartUnlocked = first.IsUnlocked = first.IsUnlockedAnimationShown = true;
    first.UpdatePreferences();
}

// ---- finding

template <class T>
T* GameItemManager<T>::GetItem(int number) const
{
    auto found = std::ranges::find(Items, number, [](auto& item) { return item->Number; });
    return found == Items.end() ? nullptr : found->get();
}

template <class T>
T* GameItemManager<T>::GetNeighbour(int number, int step) const
{
    auto found = std::ranges::find(Items, number, [](auto& item) { return item->Number; });
    if (found == Items.end()) return nullptr;
    const auto index = found - Items.begin() + step;
    return index >= 0 && index < std::ssize(Items) ? Items[index].get() : nullptr;
}

template <class T>
std::string_view GameItemManager<T>::IdentifierBase() const
{
    return T::Kind.IdentifierBase;
}

template <class T>
GameItem* GameItemManager<T>::BaseSelected() const
{
    return selected;
}

template <class T>
std::vector<GameItem*> GameItemManager<T>::BaseItems() const
{
    std::vector<GameItem*> items;
    for (auto& item : Items) items.push_back(item.get());
    return items;
}

void IBaseGameItemManager::CreateFor(GameItem& item, const std::function<void()>& create)
{
    enumeratorCurrent = &item;
    create();
    enumeratorCurrent = nullptr;
}

// ---- the selection

template <class T>
std::string GameItemManager<T>::SelectedKey() const
{
    return fmt::format("{}Selected{}", baseKey, T::Kind.IdentifierBase);
}

template <class T>
void GameItemManager<T>::SetSelected(T* item)
{
    constexpr bool IsPlayer = std::is_same_v<T, Player>;
    if (!item && IsPlayer) return; // there always is a player
    T* old = std::exchange(selected, item);
    if (!item) return;
    // Also the same item again: the levels of another world have used the key since.
    if constexpr (IsPlayer)
        PreferencesFactory::SetInt(SelectedKey(), item->Number);
    else
        GameManager::Instance()->GetPlayer()->SetSetting(SelectedKey(), item->Number);
    if (old && old->Number == item->Number) return;
    SelectedChanged(old, item);
    GameManager::SafeQueueMessage(SelectionChangedMessage<T>(item, old));
}

template <class T>
void GameItemManager<T>::SelectNext()
{
    if (T* next = GetNextItem()) SetSelected(next);
}

template <class T>
void GameItemManager<T>::SelectPrevious()
{
    if (T* previous = GetPreviousItem()) SetSelected(previous);
}

// ---- unlocking with coins

std::vector<GameItem*> IBaseGameItemManager::CoinUnlockableItems(int coins, bool lockedOnly) const
{
    std::vector<GameItem*> unlockable;
    for (GameItem* item : BaseItems())
        if (!item->StartUnlocked && item->UnlockWithCoins && item->ValueToUnlock <= coins &&
            !(lockedOnly && item->IsUnlocked))
            unlockable.push_back(item);
    return unlockable;
}

GameItem* IBaseGameItemManager::FirstCoinUnlockableItem(int coins, bool lockedOnly) const
{
    auto unlockable = CoinUnlockableItems(coins, lockedOnly);
    return unlockable.empty() ? nullptr : unlockable[0];
}

int IBaseGameItemManager::MinimumCoinsNeededToUnlock() const
{
    auto locked = CoinUnlockableItems();
    return locked.empty() ? -1 : (*std::ranges::min_element(locked, {}, &GameItem::ValueToUnlock))->ValueToUnlock;
}

int IBaseGameItemManager::ExtraCoinsNeededToUnlock(int coins) const
{
    const int minimum = MinimumCoinsNeededToUnlock();
    return minimum == -1 ? -1 : std::max(minimum - coins, 0);
}

bool IBaseGameItemManager::CanTryCoinUnlocking(UnlockModeType mode, int coins) const
{
    if (mode == UnlockModeType::NextLocked) return GetItemToTryCoinUnlocking(mode, coins) != nullptr;
    return mode != UnlockModeType::GameItem && ExtraCoinsNeededToUnlock(coins) == 0;
}

GameItem* IBaseGameItemManager::GetItemToTryCoinUnlocking(UnlockModeType mode, int coins, int failedUnlockAttempts,
                                                          int maxFailedUnlocks) const
{
    if (mode == UnlockModeType::GameItem) return nullptr;
    if (mode == UnlockModeType::NextLocked)
    {
        GameItem* next = FirstCoinUnlockableItem();
        return next && next->ValueToUnlock <= coins ? next : nullptr;
    }
    const bool lockedOnly = mode == UnlockModeType::RandomLocked || failedUnlockAttempts >= maxFailedUnlocks;
    auto candidates = CoinUnlockableItems(coins, lockedOnly);
    if (candidates.empty()) return nullptr;
    // The last of several is never drawn.
    return candidates[random::Int(0, std::max(static_cast<int>(candidates.size()) - 2, 0))];
}

bool IBaseGameItemManager::Purchase(GameItem& item)
{
    const int price = std::max(item.ValueToUnlock, 0); // -1: it has none
    if (item.IsUnlocked || coinWallet.GetCoinBalance() < price) return false;
    const PreferencesFactory::Together together;
    item.IsUnlocked = true;
    item.UpdatePreferences();
    coinWallet.UpdateCoinBalance(-price);
    return true;
}

// Below the operations: a compiler writes down only what it has read by now.
template class GameItemManager<Player>;
template class GameItemManager<World>;
template class GameItemManager<Level>;
template class GameItemManager<Character>;
template class GameItemManager<GenericGameItem>;

}

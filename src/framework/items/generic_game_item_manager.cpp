#include "framework/items/generic_game_item_manager.h"

#include "framework/game/game_manager.h"
#include "framework/items/generic_game_item.h"

namespace framework
{

SCENE_FIELDS(GenericGameItemManager, AutoCreateItems, NumberOfItems, UnlockMode, CoinsToUnlock)

void GenericGameItemManager::GameSetup()
{
    SingletonPersistant::GameSetup();
    if (!AutoCreateItems) return;
    if (!GameManager::IsActive()) return log::Error("The generic items need the GameManager before them");
    using enum GameItem::UnlockModeType;
    GenericGameItem item;
    item.ValueToUnlock = UnlockMode == Coins ? CoinsToUnlock : -1;
    item.UnlockWithCoins = UnlockMode == Coins;
    item.UnlockWithCompletion = UnlockMode == Completion;
    GenericGameItems = std::make_shared<GameItemManager<GenericGameItem>>();
    GenericGameItems->LoadMasterWithOverrides(NumberOfItems, item, {}); // none comes for free
}

template <>
GameItemManager<GenericGameItem>* ManagerOf<GenericGameItem>()
{
    return GenericGameItemManager::IsActive() ? GenericGameItemManager::Instance()->GenericGameItems.get() : nullptr;
}

}

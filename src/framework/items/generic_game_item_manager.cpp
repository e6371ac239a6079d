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
    if (!GameManager::IsActive()) return engine::log::Error("The generic items need the GameManager before them");
    using enum GameItem::UnlockModeType;
    GenericGameItems = std::make_shared<GameItemManager<GenericGameItem>>();
    GenericGameItems->LoadAutomatic(1, NumberOfItems, UnlockMode == Coins ? CoinsToUnlock : -1,
                                    UnlockMode == Completion, UnlockMode == Coins);
}

template <>
GameItemManager<GenericGameItem>* ManagerOf<GenericGameItem>()
{
    return GenericGameItemManager::IsActive() ? GenericGameItemManager::Instance()->GenericGameItems.get() : nullptr;
}

}

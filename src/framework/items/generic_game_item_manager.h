// The items that are neither players, worlds, levels nor characters. A game that has some puts this component
// into its first scene.
#pragma once

#include "framework/game/singleton.h"
#include "framework/items/game_item_manager.h"

#include <memory>

namespace framework
{

class GenericGameItemManager : public SingletonPersistant<GenericGameItemManager>
{
    COMPONENT(GenericGameItemManager)

public:
    bool AutoCreateItems = false;
    int NumberOfItems = 10;
    GameItem::UnlockModeType UnlockMode = GameItem::UnlockModeType::Custom;
    int CoinsToUnlock = 10;

    std::shared_ptr<GameItemManager<GenericGameItem>> GenericGameItems; // none where none are created

private:
    void GameSetup() override;
};

template <>
GameItemManager<GenericGameItem>* ManagerOf<GenericGameItem>();

}

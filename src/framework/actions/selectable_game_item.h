// Which game item an action or a condition is about; authors choose its kind too.
#pragma once

#include "framework/game/game_manager.h"
#include "framework/items/game_item_context.h"

namespace framework
{

struct SelectableGameItem
{
    GameItemContext Context;
    GameConfiguration::GameItemType GameItemType = GameConfiguration::GameItemType::Character;

    framework::GameItem* GameItem() { return GameItem(Context); }

protected:
    framework::GameItem* GameItem(GameItemContext& context) const
    {
        return context.KeepGameItem(GameManager::GetIBaseGameItemManager(GameItemType));
    }
};

}

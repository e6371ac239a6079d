// Actions that change a game item: the selected level, the third world.
//
//     { "type": "GameActionGameItemUnlock", "GameItemType": "World", "Context": { "ContextMode": "ByNumber", "Number": 3 } }
#pragma once

#include "framework/actions/game_action.h"
#include "framework/actions/selectable_game_item.h"

#include <string>

namespace framework
{

class GameActionGameItemContextSelectableType : public GameAction, public SelectableGameItem
{
    SCENE_CLASS(GameActionGameItemContextSelectableType)
};

// In memory: it is kept with the item's next save.
class GameActionGameItemUnlock : public GameActionGameItemContextSelectableType
{
    SCENE_CLASS(GameActionGameItemUnlock)
    void Execute() override;
};

// Works on one of the item's counters. Which item that is, is settled when the action is initialised.
class GameActionGameItemContextSelectableTypeCounter : public GameActionGameItemContextSelectableType
{
    SCENE_CLASS(GameActionGameItemContextSelectableTypeCounter)

public:
    std::string Counter;
    int IntAmount = 0; // for a counter of whole numbers
    float FloatAmount = 0;

private:
    void Initialise() override;
    void Execute() final;
    virtual void Change(framework::Counter& counter) = 0;

    Ref<framework::GameItem> counterOwner;
};

class GameActionGameItemChangeCounterAmount : public GameActionGameItemContextSelectableTypeCounter
{
    SCENE_CLASS(GameActionGameItemChangeCounterAmount)
    void Change(framework::Counter& counter) override;
};

class GameActionGameItemSetCounterAmount : public GameActionGameItemContextSelectableTypeCounter
{
    SCENE_CLASS(GameActionGameItemSetCounterAmount)
    void Change(framework::Counter& counter) override;
};

}

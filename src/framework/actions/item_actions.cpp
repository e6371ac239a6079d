#include "framework/actions/item_actions.h"

namespace framework
{

SCENE_FIELDS(GameActionGameItemUnlock)
SCENE_FIELDS(GameActionGameItemChangeCounterAmount)
SCENE_FIELDS(GameActionGameItemSetCounterAmount)
SCENE_FIELDS(GameActionGameItemContextSelectableType, Context, GameItemType)
SCENE_FIELDS(GameActionGameItemContextSelectableTypeCounter, Counter, IntAmount, FloatAmount)

void GameActionGameItemUnlock::Execute()
{
    if (framework::GameItem* item = GameItem()) item->IsUnlocked = true;
}

void GameActionGameItemContextSelectableTypeCounter::Initialise() { counterOwner = GameItem(); }

void GameActionGameItemContextSelectableTypeCounter::Execute()
{
    if (!GameItem() || !counterOwner) return;
    if (framework::Counter* counter = counterOwner->GetCounter(Counter)) Change(*counter);
}

void GameActionGameItemChangeCounterAmount::Change(framework::Counter& counter)
{
    counter.Increase(counter.OfKind(IntAmount, FloatAmount));
}

void GameActionGameItemSetCounterAmount::Change(framework::Counter& counter)
{
    counter.Set(counter.OfKind(IntAmount, FloatAmount));
}

}

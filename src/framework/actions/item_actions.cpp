#include "framework/actions/item_actions.h"

namespace framework
{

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
    counter.IsFloat() ? counter.Increase(FloatAmount) : counter.Increase(IntAmount);
}

void GameActionGameItemSetCounterAmount::Change(framework::Counter& counter)
{
    counter.IsFloat() ? counter.SetFloatAmount(FloatAmount) : counter.SetIntAmount(IntAmount);
}

}

#include "framework/actions/item_conditions.h"

#include "framework/items/player.h"

namespace framework
{

using GameConditionHelper::CompareNumbers;

SCENE_FIELDS(GameConditionGameItemUnlocked)
SCENE_FIELDS(GameConditionGameItemCanUnlockWithCoins)
SCENE_FIELDS(GameConditionGameItemCanUnlockWithCompletion)
SCENE_FIELDS(GameConditionGameItemPlayerHasCoinsToUnlock)
SCENE_FIELDS(GameConditionGameItemCoins)
SCENE_FIELDS(GameConditionGameItemScore)
SCENE_FIELDS(GameConditionGameItemCounterAmount)
SCENE_FIELDS(GameConditionGameItemCounterAmountBest)
SCENE_FIELDS(GameConditionGameItemContextSelectableType, Context, GameItemType)
SCENE_FIELDS(GameConditionGameItemContextSelectableTypeBool, Value)
SCENE_FIELDS(GameConditionGameItemContextSelectableTypeInt, Comparison, Value)
SCENE_FIELDS(GameConditionGameItemContextSelectableTypeCounter, Counter, Comparison, IntAmount, FloatAmount)
SCENE_FIELDS(GameConditionGameItemMatchesGameItem, SecondContext)

bool GameConditionGameItemContextSelectableType::Evaluate()
{
    framework::GameItem* item = GameItem();
    return item && IsMet(*item);
}

bool GameConditionGameItemUnlocked::Is(const framework::GameItem& item) const { return item.IsUnlocked; }
bool GameConditionGameItemCanUnlockWithCoins::Is(const framework::GameItem& item) const { return item.UnlockWithCoins; }
bool GameConditionGameItemCanUnlockWithCompletion::Is(const framework::GameItem& item) const
{
    return item.UnlockWithCompletion;
}
bool GameConditionGameItemPlayerHasCoinsToUnlock::Is(const framework::GameItem& item) const
{
    return item.UnlockWithCoins && GameManager::Instance()->GetPlayer()->Coins() >= item.ValueToUnlock;
}

int GameConditionGameItemCoins::Amount(const framework::GameItem& item) const { return item.Coins(); }
int GameConditionGameItemScore::Amount(const framework::GameItem& item) const { return item.Score(); }

bool GameConditionGameItemContextSelectableTypeCounter::IsMet(framework::GameItem& item)
{
    const framework::Counter* counter = item.GetCounter(item.GetCounterIndex(Counter));
    if (!counter && !std::exchange(isMissed, true)) item.GetCounter(Counter); // says so, but not in every frame
    return counter && Compares(*counter);
}
bool GameConditionGameItemCounterAmount::Compares(const framework::Counter& counter) const
{
    return counter.IsFloat() ? CompareNumbers(counter.FloatAmount(), Comparison, FloatAmount)
                             : CompareNumbers(counter.IntAmount(), Comparison, IntAmount);
}
bool GameConditionGameItemCounterAmountBest::Compares(const framework::Counter& counter) const
{
    return counter.IsFloat() ? CompareNumbers(counter.FloatAmountBest(), Comparison, FloatAmount)
                             : CompareNumbers(counter.IntAmountBest(), Comparison, IntAmount);
}

bool GameConditionGameItemMatchesGameItem::IsMet(framework::GameItem& item)
{
    const framework::GameItem* second = GameItem(SecondContext);
    return second && second->Number == item.Number;
}

}

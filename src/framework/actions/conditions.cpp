// The conditions that scenes choose from: on the game, on its player and the selected level, and on any game item. One
// whose item is missing is not met, whatever its value.

#include "framework/actions/game_condition.h"
#include "framework/actions/selectable_game_item.h"
#include "framework/items/level.h"
#include "framework/items/player.h"

#include <string>

namespace framework
{

using GameConditionHelper::CompareNumbers;
using GameConditionHelper::ComparisonType;

// ---- what they compare

template <class Base>
class GameConditionYesOrNo : public Base
{
public:
    bool Value = true;

protected:
    bool Holds(bool actual) const { return actual == Value; }
};

template <class T, class Base = GameCondition>
class GameConditionNumber : public Base
{
public:
    ComparisonType Comparison = ComparisonType::LessThan;
    T Value = 0;

protected:
    bool Holds(T actual) const { return CompareNumbers(actual, Comparison, Value); }
};

// ---- the game, its player, the selected level

class GameConditionBool : public GameConditionYesOrNo<GameCondition>
{
    SCENE_CLASS(GameConditionBool)
};
SCENE_FIELDS(GameConditionBool, Value)

class GameConditionInt : public GameConditionNumber<int>
{
    SCENE_CLASS(GameConditionInt)
};
SCENE_FIELDS(GameConditionInt, Comparison, Value)

class GameConditionFloat : public GameConditionNumber<float>
{
    SCENE_CLASS(GameConditionFloat)
};
SCENE_FIELDS(GameConditionFloat, Comparison, Value)

class GameConditionGameIsUnlocked : public GameConditionBool
{
    SCENE_CLASS(GameConditionGameIsUnlocked)
    bool Evaluate() override { return GameManager::IsActive() && Holds(GameManager::Instance()->IsUnlocked()); }
};

#define ON_SELECTED(T, Name, Base, actual)                                                                             \
    class Name : public Base                                                                                           \
    {                                                                                                                  \
        SCENE_CLASS(Name)                                                                                              \
        bool Evaluate() override                                                                                       \
        {                                                                                                              \
            const T* selected = SelectedOf<T>();                                                                       \
            return selected && Holds(selected->actual);                                                                \
        }                                                                                                              \
    };
ON_SELECTED(Level, GameConditionLevelUnlocked, GameConditionBool, IsUnlocked)
ON_SELECTED(Level, GameConditionLevelCoins, GameConditionInt, Coins())
ON_SELECTED(Level, GameConditionLevelScore, GameConditionInt, Score())
ON_SELECTED(Player, GameConditionPlayerCoins, GameConditionInt, Coins())
ON_SELECTED(Player, GameConditionPlayerScore, GameConditionInt, Score())
ON_SELECTED(Player, GameConditionPlayerLives, GameConditionInt, Lives())
ON_SELECTED(Player, GameConditionPlayerHealth, GameConditionFloat, Health())

// ---- an item that the scene chooses

class GameConditionGameItemContextSelectableType : public GameCondition, public SelectableGameItem
{
    SCENE_CLASS(GameConditionGameItemContextSelectableType)

    bool Evaluate() final
    {
        framework::GameItem* item = GameItem();
        return item && IsMet(*item);
    }
    virtual bool IsMet(framework::GameItem& item) = 0;
};
SCENE_FIELDS(GameConditionGameItemContextSelectableType, Context, GameItemType)

class GameConditionGameItemContextSelectableTypeBool
    : public GameConditionYesOrNo<GameConditionGameItemContextSelectableType>
{
    SCENE_CLASS(GameConditionGameItemContextSelectableTypeBool)
};
SCENE_FIELDS(GameConditionGameItemContextSelectableTypeBool, Value)

class GameConditionGameItemContextSelectableTypeInt
    : public GameConditionNumber<int, GameConditionGameItemContextSelectableType>
{
    SCENE_CLASS(GameConditionGameItemContextSelectableTypeInt)
};
SCENE_FIELDS(GameConditionGameItemContextSelectableTypeInt, Comparison, Value)

namespace
{
bool PlayerCanBuy(const GameItem& item)
{
    return item.UnlockWithCoins && GameManager::Instance()->GetPlayer()->Coins() >= item.ValueToUnlock;
}
}

#define ON_ITEM(Name, Base, actual)                                                                                    \
    class Name : public GameConditionGameItemContextSelectableType##Base                                               \
    {                                                                                                                  \
        SCENE_CLASS(Name)                                                                                              \
        bool IsMet(framework::GameItem& item) override { return Holds(actual); }                                       \
    };
ON_ITEM(GameConditionGameItemUnlocked, Bool, item.IsUnlocked)
ON_ITEM(GameConditionGameItemCanUnlockWithCoins, Bool, item.UnlockWithCoins)
ON_ITEM(GameConditionGameItemCanUnlockWithCompletion, Bool, item.UnlockWithCompletion)
ON_ITEM(GameConditionGameItemPlayerHasCoinsToUnlock, Bool, PlayerCanBuy(item))
ON_ITEM(GameConditionGameItemCoins, Int, item.Coins())
ON_ITEM(GameConditionGameItemScore, Int, item.Score())

// Two ways to an item of one kind lead to the same one.
class GameConditionGameItemMatchesGameItem : public GameConditionGameItemContextSelectableType
{
    SCENE_CLASS(GameConditionGameItemMatchesGameItem)

public:
    GameItemContext SecondContext;

private:
    bool IsMet(framework::GameItem& item) override
    {
        const framework::GameItem* second = GameItem(SecondContext);
        return second && second->Number == item.Number;
    }
};
SCENE_FIELDS(GameConditionGameItemMatchesGameItem, SecondContext)

class GameConditionGameItemContextSelectableTypeCounter : public GameConditionGameItemContextSelectableType
{
    SCENE_CLASS(GameConditionGameItemContextSelectableTypeCounter)

public:
    std::string Counter;
    ComparisonType Comparison = ComparisonType::LessThan;
    int IntAmount = 0; // for a counter of whole numbers
    float FloatAmount = 0;

private:
    bool IsMet(framework::GameItem& item) override
    {
        const framework::Counter* counter = item.GetCounter(item.GetCounterIndex(Counter));
        if (!counter && !std::exchange(isMissed, true)) item.GetCounter(Counter); // says so, but not in every frame
        if (!counter) return false;
        return counter->IsFloat() ? CompareNumbers(FloatOf(*counter), Comparison, FloatAmount)
                                  : CompareNumbers(IntOf(*counter), Comparison, IntAmount);
    }
    virtual int IntOf(const framework::Counter& counter) const = 0;
    virtual float FloatOf(const framework::Counter& counter) const = 0;

    bool isMissed = false; // there is no such counter
};
SCENE_FIELDS(GameConditionGameItemContextSelectableTypeCounter, Counter, Comparison, IntAmount, FloatAmount)

class GameConditionGameItemCounterAmount : public GameConditionGameItemContextSelectableTypeCounter
{
    SCENE_CLASS(GameConditionGameItemCounterAmount)
    int IntOf(const framework::Counter& counter) const override { return counter.IntAmount(); }
    float FloatOf(const framework::Counter& counter) const override { return counter.FloatAmount(); }
};

// The best amount that the counter ever had.
class GameConditionGameItemCounterAmountBest : public GameConditionGameItemContextSelectableTypeCounter
{
    SCENE_CLASS(GameConditionGameItemCounterAmountBest)
    int IntOf(const framework::Counter& counter) const override { return counter.IntAmountBest(); }
    float FloatOf(const framework::Counter& counter) const override { return counter.FloatAmountBest(); }
};

}

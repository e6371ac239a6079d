// Conditions on a game item that the scene chooses. Without such an item none is met, whatever its value.
#pragma once

#include "framework/actions/game_condition.h"
#include "framework/actions/selectable_game_item.h"

#include <string>

namespace framework
{

class GameConditionGameItemContextSelectableType : public GameCondition, public SelectableGameItem
{
    SCENE_CLASS(GameConditionGameItemContextSelectableType)

private:
    bool Evaluate() final;
    virtual bool IsMet(framework::GameItem& item) = 0;
};

// Met while something about the item is as Value says.
class GameConditionGameItemContextSelectableTypeBool : public GameConditionGameItemContextSelectableType
{
    SCENE_CLASS(GameConditionGameItemContextSelectableTypeBool)

public:
    bool Value = true;

private:
    bool IsMet(framework::GameItem& item) final { return Is(item) == Value; }
    virtual bool Is(const framework::GameItem& item) const = 0;
};

class GameConditionGameItemUnlocked : public GameConditionGameItemContextSelectableTypeBool
{
    SCENE_CLASS(GameConditionGameItemUnlocked)
    bool Is(const framework::GameItem& item) const override;
};

class GameConditionGameItemCanUnlockWithCoins : public GameConditionGameItemContextSelectableTypeBool
{
    SCENE_CLASS(GameConditionGameItemCanUnlockWithCoins)
    bool Is(const framework::GameItem& item) const override;
};

class GameConditionGameItemCanUnlockWithCompletion : public GameConditionGameItemContextSelectableTypeBool
{
    SCENE_CLASS(GameConditionGameItemCanUnlockWithCompletion)
    bool Is(const framework::GameItem& item) const override;
};

// It has a price, and the player can pay it.
class GameConditionGameItemPlayerHasCoinsToUnlock : public GameConditionGameItemContextSelectableTypeBool
{
    SCENE_CLASS(GameConditionGameItemPlayerHasCoinsToUnlock)
    bool Is(const framework::GameItem& item) const override;
};

class GameConditionGameItemContextSelectableTypeInt : public GameConditionGameItemContextSelectableType
{
    SCENE_CLASS(GameConditionGameItemContextSelectableTypeInt)

public:
    GameConditionHelper::ComparisonType Comparison = GameConditionHelper::ComparisonType::LessThan;
    int Value = 0;

private:
    bool IsMet(framework::GameItem& item) final
    {
        return GameConditionHelper::CompareNumbers(Amount(item), Comparison, Value);
    }
    virtual int Amount(const framework::GameItem& item) const = 0;
};

class GameConditionGameItemCoins : public GameConditionGameItemContextSelectableTypeInt
{
    SCENE_CLASS(GameConditionGameItemCoins)
    int Amount(const framework::GameItem& item) const override;
};

class GameConditionGameItemScore : public GameConditionGameItemContextSelectableTypeInt
{
    SCENE_CLASS(GameConditionGameItemScore)
    int Amount(const framework::GameItem& item) const override;
};

class GameConditionGameItemContextSelectableTypeCounter : public GameConditionGameItemContextSelectableType
{
    SCENE_CLASS(GameConditionGameItemContextSelectableTypeCounter)

public:
    std::string Counter;
    GameConditionHelper::ComparisonType Comparison = GameConditionHelper::ComparisonType::LessThan;
    int IntAmount = 0; // for a counter of whole numbers
    float FloatAmount = 0;

private:
    bool IsMet(framework::GameItem& item) final;
    virtual bool Compares(const framework::Counter& counter) const = 0;

    bool isMissed = false; // there is no such counter
};

class GameConditionGameItemCounterAmount : public GameConditionGameItemContextSelectableTypeCounter
{
    SCENE_CLASS(GameConditionGameItemCounterAmount)
    bool Compares(const framework::Counter& counter) const override;
};

// The best amount that the counter ever had.
class GameConditionGameItemCounterAmountBest : public GameConditionGameItemContextSelectableTypeCounter
{
    SCENE_CLASS(GameConditionGameItemCounterAmountBest)
    bool Compares(const framework::Counter& counter) const override;
};

// Two ways to an item of one kind lead to the same one.
class GameConditionGameItemMatchesGameItem : public GameConditionGameItemContextSelectableType
{
    SCENE_CLASS(GameConditionGameItemMatchesGameItem)

public:
    GameItemContext SecondContext;

private:
    bool IsMet(framework::GameItem& item) override;
};

}

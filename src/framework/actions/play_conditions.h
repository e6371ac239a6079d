// Conditions on the game, on its player and on the selected level. One without its player or level is not met.
#pragma once

#include "framework/actions/game_condition.h"

namespace framework
{

class GameConditionBool : public GameCondition
{
    SCENE_CLASS(GameConditionBool)

public:
    bool Value = true;
};

template <class T>
class GameConditionNumber : public GameCondition
{
public:
    GameConditionHelper::ComparisonType Comparison = GameConditionHelper::ComparisonType::LessThan;
    T Value = 0;

protected:
    bool Holds(T actual) const { return GameConditionHelper::CompareNumbers(actual, Comparison, Value); }
};

class GameConditionInt : public GameConditionNumber<int>
{
    SCENE_CLASS(GameConditionInt)
};

class GameConditionFloat : public GameConditionNumber<float>
{
    SCENE_CLASS(GameConditionFloat)
};

class GameConditionGameIsUnlocked : public GameConditionBool
{
    SCENE_CLASS(GameConditionGameIsUnlocked)
    bool Evaluate() override;
};

class GameConditionLevelUnlocked : public GameConditionBool
{
    SCENE_CLASS(GameConditionLevelUnlocked)
    bool Evaluate() override;
};

class GameConditionLevelCoins : public GameConditionInt
{
    SCENE_CLASS(GameConditionLevelCoins)
    bool Evaluate() override;
};

class GameConditionLevelScore : public GameConditionInt
{
    SCENE_CLASS(GameConditionLevelScore)
    bool Evaluate() override;
};

class GameConditionPlayerCoins : public GameConditionInt
{
    SCENE_CLASS(GameConditionPlayerCoins)
    bool Evaluate() override;
};

class GameConditionPlayerScore : public GameConditionInt
{
    SCENE_CLASS(GameConditionPlayerScore)
    bool Evaluate() override;
};

class GameConditionPlayerLives : public GameConditionInt
{
    SCENE_CLASS(GameConditionPlayerLives)
    bool Evaluate() override;
};

class GameConditionPlayerHealth : public GameConditionFloat
{
    SCENE_CLASS(GameConditionPlayerHealth)
    bool Evaluate() override;
};

}

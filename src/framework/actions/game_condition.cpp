#include "framework/actions/game_condition.h"

#include <stdexcept>

namespace framework
{

SCENE_FIELDS(GameCondition)

namespace
{
template <class T>
bool Compare(T actual, GameConditionHelper::ComparisonType comparison, T value, bool areEqual)
{
    using enum GameConditionHelper::ComparisonType;
    switch (comparison)
    {
    case LessThan: return actual < value;
    case LessThanOrEqual: return actual <= value;
    case Equal: return areEqual;
    case GreaterThanOrEqual: return actual >= value;
    case GreaterThan: return actual > value;
    case NotEqual: return !areEqual;
    }
    throw std::out_of_range(fmt::format("there is no comparison {}", static_cast<int>(comparison)));
}
}

bool GameConditionHelper::CompareNumbers(int actualValue, ComparisonType comparison, int value)
{
    return Compare(actualValue, comparison, value, actualValue == value);
}

bool GameConditionHelper::CompareNumbers(float actualValue, ComparisonType comparison, float value)
{
    return Compare(actualValue, comparison, value, Approximately(actualValue, value));
}

void GameCondition::InitialiseInternal(Component& owner)
{
    Owner = owner;
    Initialise();
}

void GameConditionHelper::InitialiseGameConditions(const std::vector<GameConditionReference>& conditions,
                                                   Component& owner)
{
    for (const GameConditionReference& entry : conditions)
        if (GameCondition* condition = entry.AssetObject()) condition->InitialiseInternal(owner);
}

bool GameConditionHelper::AllConditionsMet(const std::vector<GameConditionReference>& conditions)
{
    bool areMet = true;
    for (const GameConditionReference& entry : conditions)
    {
        GameCondition* condition = entry.AssetObject();
        areMet &= condition && condition->Evaluate();
    }
    return areMet;
}

}

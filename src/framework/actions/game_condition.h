// Small tests of the state of the game, by which scenes choose what to do; see ConditionalAction.
//
//     "ConditionReferences": [ { "type": "GameConditionPlayerLives", "Comparison": "GreaterThan", "Value": 0 },
//                              "Conditions/HasAllStars" ]
//
// Derive from GameCondition, write SCENE_CLASS in the class, override Evaluate.
#pragma once

#include "engine/core/component.h"
#include "framework/actions/asset_container.h"

#include <vector>

namespace framework
{

class GameCondition : public DataAsset
{
    SCENE_CLASS(GameCondition)

public:
    Ref<Component> Owner; // the component that looks at it: the latest one, for a condition that several share

    void InitialiseInternal(Component& owner);
    virtual bool Evaluate() = 0;

protected:
    virtual void Initialise() {} // once, before it is evaluated
};

using GameConditionReference = AssetContainer<GameCondition>;

namespace GameConditionHelper
{

// How the value in the game compares with the authored one.
enum class ComparisonType { LessThan, LessThanOrEqual, Equal, GreaterThanOrEqual, GreaterThan, NotEqual };

bool CompareNumbers(int actualValue, ComparisonType comparison, int value);
// Floats that differ by no more than rounding are equal.
bool CompareNumbers(float actualValue, ComparisonType comparison, float value);

void InitialiseGameConditions(const std::vector<GameConditionReference>& conditions, Component& owner);
// Looks at every condition, also after one that is not met. One that is missing from the data is not met.
bool AllConditionsMet(const std::vector<GameConditionReference>& conditions);

}

}

// Small commands that scenes run in answer to what happens: show an object, pay coins, win the level.
//
//     { "type": "CollisionHandler", "Enter": { "ActionReferences": [
//         { "type": "GameActionChangePlayerCoins", "Amount": 5 },
//         { "type": "GameActionEnableGameObject", "TargetType": "Specified", "Target": "/HUD/Cheer", "Delay": 1 } ] } }
//
// Derive from GameAction, write SCENE_CLASS in the class, override Execute.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "framework/actions/asset_container.h"

#include <string_view>
#include <vector>

namespace framework
{

class GameAction : public DataAsset
{
    SCENE_CLASS(GameAction)

public:
    float Delay = 0; // seconds of game time before each execution; read when the action is initialised

    // The component that runs the action: the latest one, for an action that several share.
    Ref<Component> Owner;
    // What the latest run was about. A delayed action looks at it when its delay has passed.
    struct GameActionInvocationContext
    {
        Ref<Object> OtherGameObject; // that touched the owner; may be none
    } InvocationContext;

    void InitialiseInternal(Component& owner);
    void ExecuteInternal();

protected:
    virtual void Initialise() {}
    virtual void Execute() = 0;

    // "No Target is specified" -> "No Target is specified for the action GameActionWave on Door"
    void Warn(std::string_view problem, const Object* on = nullptr) const; // none: the owner's object

private:
    static Routine ExecuteLater(Ref<GameAction> action, Ref<Component> owner);

    float wait = 0;
};

using GameActionReference = AssetContainer<GameAction>;

namespace GameActionHelper
{

// Where an action finds the object that it works on.
enum class TargetType { ThisGameObject, Specified, CollidingGameObject };

// Once, before the list is executed.
void InitialiseGameActions(const std::vector<GameActionReference>& actions, Component& owner);
// All of them in order; a delayed one does not hold back those after it.
void ExecuteGameActions(const std::vector<GameActionReference>& actions, Object* other = nullptr);

Object* ResolveTarget(TargetType type, const GameAction& action, Object* specified);
template <class T>
T* ResolveTargetComponent(TargetType type, const GameAction& action, T* specified)
{
    if (type == TargetType::Specified) return specified;
    const Object* target = ResolveTarget(type, action, nullptr);
    return target ? target->Get<T>() : nullptr;
}

}

}

#include "framework/actions/game_action.h"

#include "engine/core/log.h"
#include "engine/core/time.h"

namespace framework
{

SCENE_FIELDS(GameAction, Delay)

void GameAction::InitialiseInternal(Component& owner)
{
    Owner = owner;
    wait = Delay;
    Initialise();
}

void GameAction::ExecuteInternal()
{
    if (Approximately(wait, 0))
        Execute();
    else if (Owner)
        Detach(ExecuteLater(this, Owner));
}

// No routine of the owner: it may switch itself off meanwhile, or be switched off by another action of the list.
Routine GameAction::ExecuteLater(Ref<GameAction> action, Ref<Component> owner)
{
    co_await Until([due = time::Now() + action->wait] { return time::Now() >= due; });
    if (action && owner) action->Execute();
}

void GameAction::Warn(std::string_view problem, const Object* on) const
{
    if (!on && Owner) on = &Owner->Owner();
    log::Warning("{} for the action {} on {}", problem, Class().name, on ? on->name : "nothing");
}

void GameActionHelper::InitialiseGameActions(const std::vector<GameActionReference>& actions, Component& owner)
{
    for (const GameActionReference& entry : actions)
        if (GameAction* action = entry.AssetObject()) action->InitialiseInternal(owner);
}

void GameActionHelper::ExecuteGameActions(const std::vector<GameActionReference>& actions, Object* other)
{
    for (const GameActionReference& entry : actions)
        if (GameAction* action = entry.AssetObject())
        {
            action->InvocationContext.OtherGameObject = other;
            action->ExecuteInternal();
        }
}

Object* GameActionHelper::ResolveTarget(TargetType type, const GameAction& action, Object* specified)
{
    switch (type)
    {
    case TargetType::ThisGameObject: return action.Owner ? &action.Owner->Owner() : nullptr;
    case TargetType::Specified: return specified;
    case TargetType::CollidingGameObject: return action.InvocationContext.OtherGameObject;
    }
    return nullptr;
}

}

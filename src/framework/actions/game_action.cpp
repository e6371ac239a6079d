#include "framework/actions/game_action.h"

#include "engine/core/log.h"

namespace framework
{

SCENE_FIELDS(GameAction, Delay)

void GameAction::InitialiseInternal(engine::Component& owner)
{
    Owner = owner;
    wait = Delay;
    Initialise();
}

void GameAction::ExecuteInternal()
{
    if (engine::Approximately(wait, 0))
        Execute();
    else if (Owner)
        Owner->StartRoutine(ExecuteAfterDelay());
}

engine::Routine GameAction::ExecuteAfterDelay()
{
    co_await engine::Seconds(wait);
    Execute();
}

void GameAction::Warn(std::string_view problem, const engine::Object* on) const
{
    if (!on && Owner) on = &Owner->Owner();
    engine::log::Warning("{} for the action {} on {}", problem, Class().name, on ? on->name : "nothing");
}

void GameActionHelper::InitialiseGameActions(const std::vector<GameActionReference>& actions, engine::Component& owner)
{
    for (const GameActionReference& entry : actions)
        if (GameAction* action = entry.AssetObject()) action->InitialiseInternal(owner);
}

void GameActionHelper::ExecuteGameActions(const std::vector<GameActionReference>& actions, engine::Object* other)
{
    for (const GameActionReference& entry : actions)
        if (GameAction* action = entry.AssetObject())
        {
            action->InvocationContext.OtherGameObject = other;
            action->ExecuteInternal();
        }
}

engine::Object* GameActionHelper::ResolveTarget(TargetType type, const GameAction& action, engine::Object* specified)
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

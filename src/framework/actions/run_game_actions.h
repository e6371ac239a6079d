// Runs actions when its object comes up, or when a button or an animation asks.
#pragma once

#include "framework/actions/game_action.h"

namespace framework
{

class RunGameActions : public Component
{
    COMPONENT(RunGameActions)

public:
    enum class AutomaticallyRunEnum { Never, OnStart, OnEnable };
    AutomaticallyRunEnum AutomaticallyRun = AutomaticallyRunEnum::Never;
    std::vector<GameActionReference> ActionReferences;

    void ExecuteActions() { GameActionHelper::ExecuteGameActions(ActionReferences); }

private:
    void OnCreate() override { GameActionHelper::InitialiseGameActions(ActionReferences, *this); }
    void OnEnable() override { RunAt(AutomaticallyRunEnum::OnEnable); }
    void OnStart() override { RunAt(AutomaticallyRunEnum::OnStart); }
    void RunAt(AutomaticallyRunEnum now)
    {
        if (AutomaticallyRun == now) ExecuteActions();
    }
};

}

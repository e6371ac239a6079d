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

    void ExecuteActions();

protected:
    void OnEnable() override { RunAt(AutomaticallyRunEnum::OnEnable); }
    void OnStart() override;

private:
    void Initialise();
    void RunAt(AutomaticallyRunEnum now)
    {
        if (AutomaticallyRun == now) ExecuteActions();
    }

    bool isInitialised = false;
};

}

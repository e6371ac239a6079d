#include "framework/utilities/run_on_state.h"

#include "engine/core/field_types.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

SCENE_FIELDS(RunOnState, Run, RunFrequency)
SCENE_OPERATIONS(RunOnState, RunAgain)
SCENE_FIELDS(RunOnce, Key, EnableAfterKey)

void RunOnState::OnStart()
{
    RunAt(RunType::OnStart);
    if (Run != RunType::Periodically) return;
    RunMethod();
    CallEvery("RunAgain", RunFrequency, RunFrequency);
}

void RunOnce::RunMethod()
{
    if (PreferencesFactory::CheckAndSetFlag(Key, EnableAfterKey)) RunOnceMethod();
}

}

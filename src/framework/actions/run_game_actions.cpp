#include "framework/actions/run_game_actions.h"

namespace framework
{

SCENE_FIELDS(RunGameActions, AutomaticallyRun, ActionReferences)
SCENE_OPERATIONS(RunGameActions, ExecuteActions)

// At the start or at the first run: then the actions see the level that is selected.
void RunGameActions::Initialise()
{
    if (!std::exchange(isInitialised, true)) GameActionHelper::InitialiseGameActions(ActionReferences, *this);
}

void RunGameActions::OnStart()
{
    Initialise();
    RunAt(AutomaticallyRunEnum::OnStart);
}

void RunGameActions::ExecuteActions()
{
    Initialise();
    GameActionHelper::ExecuteGameActions(ActionReferences);
}

}

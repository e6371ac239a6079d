#include "framework/actions/run_game_actions.h"

namespace framework
{

SCENE_FIELDS(RunGameActions, AutomaticallyRun, ActionReferences)
SCENE_OPERATIONS(RunGameActions, ExecuteActions)

}

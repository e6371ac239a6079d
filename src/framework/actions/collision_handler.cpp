#include "framework/actions/collision_handler.h"

namespace framework
{

using HandlerData = CollisionHandler::TriggerData;
SCENE_FIELDS(HandlerData, ActionReferences, Callback)
SCENE_FIELDS(CollisionHandler, Enter, Within, ProcessExit, Exit)

// At the start, or at a touch before it: then the actions see the level that is selected.
void CollisionHandler::Initialise()
{
    if (std::exchange(isInitialised, true)) return;
    for (const TriggerData* data : {&Enter, &Within, &Exit})
        GameActionHelper::InitialiseGameActions(data->ActionReferences, *this);
}

bool CollisionHandler::Run(Phase phase, Object& other)
{
    if (phase == Phase::Exit && !ProcessExit) return false;
    Initialise();
    const TriggerData& data = phase == Phase::Enter ? Enter : phase == Phase::Within ? Within : Exit;
    GameActionHelper::ExecuteGameActions(data.ActionReferences, &other);
    data.Callback(&other);
    return true;
}

}

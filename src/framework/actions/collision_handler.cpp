#include "framework/actions/collision_handler.h"

namespace framework
{

using HandlerData = CollisionHandler::TriggerData;
SCENE_FIELDS(HandlerData, ActionReferences, Callback)
SCENE_FIELDS(CollisionHandler, Enter, Within, ProcessExit, Exit)

void CollisionHandler::OnCreate()
{
    for (const TriggerData* data : {&Enter, &Within, &Exit})
        GameActionHelper::InitialiseGameActions(data->ActionReferences, *this);
}

void CollisionHandler::Run(const TriggerData& data, Object& other)
{
    GameActionHelper::ExecuteGameActions(data.ActionReferences, &other);
    data.Callback(&other);
}

}

#include "framework/actions/conditional_action.h"

namespace framework
{

SCENE_FIELDS(ConditionalAction, ConditionReferences, ActionReferencesConditionMet, ActionReferencesConditionNotMet,
             ActionReferencesConditionMetCallback, ActionReferencesConditionNotMetCallback)
SCENE_OPERATIONS(ConditionalAction, RunMethod)

void ConditionalAction::OnStart()
{
    GameConditionHelper::InitialiseGameConditions(ConditionReferences, *this);
    GameActionHelper::InitialiseGameActions(ActionReferencesConditionMet, *this);
    GameActionHelper::InitialiseGameActions(ActionReferencesConditionNotMet, *this);
    RunOnMessage::OnStart();
    RunMethod(true);
}

bool ConditionalAction::RunMethod(const UpdateMessage&)
{
    RunMethod(false);
    return true;
}

void ConditionalAction::RunMethod(bool isStart)
{
    const bool areMet = GameConditionHelper::AllConditionsMet(ConditionReferences);
    if (areMet == isConditionMet && !isStart) return;
    isConditionMet = areMet;
    GameActionHelper::ExecuteGameActions(areMet ? ActionReferencesConditionMet : ActionReferencesConditionNotMet);
}

}

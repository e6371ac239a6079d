// Watches conditions: runs some actions as soon as all are met, and others as soon as one no longer is.
#pragma once

#include "framework/actions/contact_reaction.h"
#include "framework/actions/game_action.h"
#include "framework/actions/game_condition.h"
#include "framework/messaging/run_on_message.h"

namespace framework
{

class ConditionalAction : public RunOnMessage<UpdateMessage>
{
    COMPONENT(ConditionalAction)

public:
    ConditionalAction() { SubscribeType = SubscribeTypeOptions::StartDestroy; }

    std::vector<GameConditionReference> ConditionReferences;
    std::vector<GameActionReference> ActionReferencesConditionMet, ActionReferencesConditionNotMet;
    // Scenes may wire them, but they are never raised.
    SceneObjectEvent ActionReferencesConditionMetCallback, ActionReferencesConditionNotMetCallback;

    // Looks at the conditions now. At the start the actions run in any case, later after a change.
    void RunMethod(bool isStart);

protected:
    void OnStart() override;

private:
    bool RunMethod(const UpdateMessage&) override;

    bool isConditionMet = false;
};

}

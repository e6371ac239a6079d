// Runs actions when something touches its object, stays or leaves: a coin to pick up, a line to cross.
//
//     { "type": "CollisionHandler", "DisableAfterUse": "GameObject",
//       "Enter": { "ActionReferences": [ { "type": "GameActionChangePlayerCoins" } ] } }
#pragma once

#include "framework/actions/contact_reaction.h"
#include "framework/actions/game_action.h"

namespace framework
{

class CollisionHandler : public ContactReaction
{
    COMPONENT(CollisionHandler)

public:
    struct TriggerData
    {
        std::vector<GameActionReference> ActionReferences;
        SceneObjectEvent Callback; // the other object; after the actions
    };
    TriggerData Enter, Within, Exit;
    bool ProcessExit = false;

protected:
    void OnStart() override { Initialise(); }

private:
    bool Run(Phase phase, Object& other) final;
    void Initialise();

    bool isInitialised = false;
};

}

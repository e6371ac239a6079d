// Shows one object while the whole game is unlocked and another while it is not.
#pragma once

#include "framework/game/game_messages.h"
#include "framework/utilities/enable_disable_game_object.h"

namespace framework
{

class EnableBasedUponGameUnlocked : public EnableDisableGameObjectMessaging<GameUnlockedMessage>
{
    COMPONENT(EnableBasedUponGameUnlocked)

private:
    void OnStart() override;
    bool IsConditionMet(const GameUnlockedMessage& message) override { return message.IsUnlocked; }
};

}

// Brings the save of an older version up to date, behind the loading screen: step by step, each of them once.
#pragma once

#include "framework/game/singleton.h"

class HandleUpdateScenario : public SingletonPersistant<HandleUpdateScenario>
{
    COMPONENT(HandleUpdateScenario)

private:
    void OnStart() override; // whether the player is new is known by then
};

namespace old_career
{
void CountRaces(); // among the levels that the player had opened while they stood there
}

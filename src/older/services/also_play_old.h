// Pictures of other games, as the answer to the game's very first question lists them.
#pragma once

#include "framework/game/singleton.h"

// The same pictures, as the answer to the game's very first question lists them.
class DynamicAlsoPlayOld : public SingletonPersistant<DynamicAlsoPlayOld>
{
    COMPONENT(DynamicAlsoPlayOld)

private:
    void GameSetup() override;
    Routine Ask();
};

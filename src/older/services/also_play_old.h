// Pictures of other games, as the answer to the game's very first question lists them.
#pragma once

#include "framework/game/singleton.h"

class DynamicAlsoPlayOld : public SingletonPersistant<DynamicAlsoPlayOld>
{
    COMPONENT(DynamicAlsoPlayOld)

public:
    // Nothing more is to come for it in this run.
    static inline bool AlsoPlay_1_Loaded = false, AlsoPlay_2_Loaded = false, AlsoPlay_3_Loaded = false,
                       AlsoPlay_4_Loaded = false, AlsoPlay_5_Loaded = false, AlsoPlay_6_Loaded = false;

private:
    void GameSetup() override;
    Routine Ask();
};

// Pictures of other games, as the answer to the game's very first question lists them.
#pragma once

#include "framework/game/singleton.h"

#include <map>
#include <string>

class DynamicAlsoPlayOld : public SingletonPersistant<DynamicAlsoPlayOld>
{
    COMPONENT(DynamicAlsoPlayOld)

public:
    // Nothing more is to come for it in this run.
    static inline bool AlsoPlay_1_Loaded = false, AlsoPlay_2_Loaded = false, AlsoPlay_3_Loaded = false,
                       AlsoPlay_4_Loaded = false, AlsoPlay_5_Loaded = false, AlsoPlay_6_Loaded = false;

    // This run's: where the picture of each game was asked for, and the files that came, by number from 1.
    std::string imgLink01, imgLink02, imgLink03, imgLink04, imgLink05, imgLink06;
    std::map<int, std::string> savedAlsoPlays;

private:
    void GameSetup() override;
    Routine Ask();
};

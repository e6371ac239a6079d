// Asks the studio's server for settings of the game: for now, how long fetched values stay fresh.
#pragma once

#include "framework/game/singleton.h"

class KRVDynamic : public SingletonPersistant<KRVDynamic>
{
    COMPONENT(KRVDynamic)

public:
    Routine LoadDynamicData(); // counts from the next run on
};

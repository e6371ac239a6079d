// What the opponent of a race still bears. Stands on his car.
#pragma once

#include "framework/game/newest.h"

class AIStats : public Newest<AIStats>
{
    COMPONENT(AIStats)

public:
    int CurrentHealth = 4;
};

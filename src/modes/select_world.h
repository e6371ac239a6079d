// Makes a world the one in play as soon as its scene comes. Stands above whatever shows the levels.
#pragma once

#include "engine/core/component.h"

class SelectWorld : public Component
{
    COMPONENT(SelectWorld)

public:
    int world = 1; // by its number

private:
    void OnCreate() override;
};

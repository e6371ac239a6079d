// Makes a world, and a level of it, the one in play as soon as its scene comes. Stands above whatever shows the levels.
#pragma once

#include "engine/core/component.h"

class SelectWorld : public Component
{
    COMPONENT(SelectWorld)

public:
    int world = 1; // by its number
    int level = 0; // the same; 0: the one that was played last

    void BringCity() const; // of a level that was begun without one

private:
    void OnCreate() override;
};

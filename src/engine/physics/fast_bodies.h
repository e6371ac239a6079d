// A fast body gets farther in one step than a wall is thick. It is taken back to what it would have passed, so that the
// next step finds the two touching.
#pragma once

#include "engine/physics/world.h"

namespace engine::physics
{

void TakeBackToObstacle(btCollisionWorld& world, Body& body, const btTransform& before, float step);

}

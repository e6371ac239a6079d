// Puts a tree of boxes in order, so that rays look at few of them. Bullet sorts by whatever splits evenly, the height included,
// and a ray along a street then looks at both halves of a flat city; it also takes four times as long.
#pragma once

#include "engine/physics/bullet.h"

namespace engine::physics
{

void Sort(btDbvt& tree);

}

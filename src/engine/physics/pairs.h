// Collision filter: which pairs of colliders the broadphase may report, and the narrow phase's answer to what met in the last
// step. Layers and the mix of two surfaces' friction belong here.
#pragma once

#include "engine/physics/bullet.h"

namespace engine::physics
{

class Contacts;

// Layers that pass each other, triggers that let everything through, surfaces that stick or bounce.
void SetPairRules(btCollisionDispatcher& dispatcher, btBroadphaseInterface& broadphase);

void FindOverlaps(btBroadphaseInterface& broadphase, Contacts& contacts); // triggers, with what stands in them
void FindTouches(btDispatcher& dispatcher, Contacts& contacts);

}

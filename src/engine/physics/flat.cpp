/*
 * Lists the scene fields that the flat components add.
 */
#include "engine/physics/flat.h"

namespace engine
{

SCENE_FIELDS(BoxCollider2D, offset, area)
SCENE_FIELDS(RigidBody2D)

}

// Physics of scenes that lie in a plane, as a game seen from the side does: how far back something stands doesn't matter.
//
//     { "position": [0, 8, 5], "components": [ { "type": "BoxCollider2D", "area": [1, 2] }, { "type": "RigidBody2D" } ] }
//
// Flat colliders meet each other and nothing else, and are heard of as all colliders are.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace engine
{

class BoxCollider2D : public Collider
{
    COMPONENT(BoxCollider2D)

public:
    Field<Vector2> offset{*this, {}}; // of its middle from the object
    Field<Vector2> area{*this, Vector2(1)};
};

// Keeps its depth, and turns about the z axis only.
class RigidBody2D : public RigidBody
{
    COMPONENT(RigidBody2D)
};

}

// Contact events: which colliders meet, from step to step, and the collision and trigger hooks that hear of it.
//
// Bullet reports pairs by their bounds and lets resting ones go silent. So the whole set is looked at after each step and
// compared with the one before.
#pragma once

#include "engine/core/hooks.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

#include <map>
#include <vector>

namespace engine::physics
{

struct Part;

class Contacts
{
public:
    // Whether a hook or a listener wants to know that the two meet.
    static bool IsHeard(const Part& a, const Part& b);

    // What meets in this step, in any order. Two solid ones add up their touches.
    void AddOverlap(const Part& a, const Part& b);
    Collision& AddTouch(const Part& a, const Part& b); // as `a` is told of it
    // Raises the hooks for all that was added.
    void Raise();

    // A collider that is switched off leaves without a word.
    void Forget(const Part& part);

private:
    struct Side
    {
        Collider* collider;
        Ref<RigidBody> body; // it may go alone and leave the collider behind
    };
    struct Meeting
    {
        Side a, b;
        bool isTouch;
        bool isOver = false; // one of the two has gone, and with it the pointers
        Collision touch;
    };
    using Meetings = std::map<std::pair<unsigned, unsigned>, Meeting>; // by the parts' ids: always in the same order

    Meeting& Add(const Part& a, const Part& b, bool isTouch);
    static void Tell(const Meeting& meeting, int stage);

    Meetings before, now;
};

}

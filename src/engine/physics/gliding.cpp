/*
 * Shows a body's object between its last two places and then puts it back. Begin saves the local
 * place in `onTheWay` and moves the object; End restores one body or all of them.
 */
#include "engine/physics/gliding.h"

#include "engine/core/object.h"
#include "engine/physics/world.h"

namespace engine::physics
{

void Gliding::Begin(Body& body, float share)
{
    Object& object = body.component.Owner();
    const btTransform now = body.ObjectPlace();
    // An object whose count of moves differs from the recorded one has been moved by something
    // else, and that place wins.
    if (now == body.last || body.moves != object.Moves()) return;
    OnTheWay& way = onTheWay.emplace_back(OnTheWay{&body, object.LocalPosition(), object.LocalRotation()});
    object.SetPlace(FromBullet(body.last.getOrigin().lerp(now.getOrigin(), share)),
                    FromBullet(body.last.getRotation().slerp(now.getRotation(), share)));
    object.WorldMatrix();
    way.moves = body.moves = object.Moves();
}

void Gliding::End()
{
    for (const OnTheWay& way : std::exchange(onTheWay, {})) PutBack(way);
}

void Gliding::End(const Body& body)
{
    std::erase_if(onTheWay, [&](const OnTheWay& way) {
        if (way.body != &body) return false;
        PutBack(way);
        return true;
    });
}

void Gliding::PutBack(const OnTheWay& way)
{
    Object& object = way.body->component.Owner();
    if (way.moves != object.Moves()) return; // the game has put it elsewhere
    object.SetLocalPosition(way.position);
    object.SetLocalRotation(way.rotation);
    object.WorldMatrix();
    // Recorded anew, else the next Begin would skip the body.
    way.body->moves = object.Moves();
}

}

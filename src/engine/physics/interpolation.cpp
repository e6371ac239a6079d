/*
 * Blends a body's object between the place before the last step and the present one, for as long
 * as Begin and End enclose. The counts of moves in Body and OnTheWay tell these changes from those
 * of others, which are left alone.
 */
#include "engine/physics/interpolation.h"

#include "engine/core/object.h"
#include "engine/physics/world.h"

namespace engine::physics
{

void Interpolation::Begin(Body& body, float share)
{
    Object& object = body.component.Owner();
    const btTransform now = body.ObjectPlace();
    if (now == body.last || body.moves != object.Moves()) return;
    OnTheWay& way = onTheWay.emplace_back(OnTheWay{&body, object.LocalPosition(), object.LocalRotation()});
    // With a share of 0.25, a body that went from x = 2 to x = 4 is shown at 2.5.
    object.SetPlace(FromBullet(body.last.getOrigin().lerp(now.getOrigin(), share)),
                    FromBullet(body.last.getRotation().slerp(now.getRotation(), share)));
    object.WorldMatrix();
    way.moves = body.moves = object.Moves();
}

void Interpolation::End()
{
    // The list is emptied as it is taken, so a second End does nothing.
    for (const OnTheWay& way : std::exchange(onTheWay, {})) PutBack(way);
}

void Interpolation::End(const Body& body)
{
    std::erase_if(onTheWay, [&](const OnTheWay& way) {
        if (way.body != &body) return false;
        PutBack(way);
        return true;
    });
}

void Interpolation::PutBack(const OnTheWay& way)
{
    Object& object = way.body->component.Owner();
    if (way.moves != object.Moves()) return; // the game has put it elsewhere
    object.SetLocalPosition(way.position);
    object.SetLocalRotation(way.rotation);
    object.WorldMatrix();
    way.body->moves = object.Moves();
}

}

#include "engine/physics/wheel_ground.h"

#include "engine/core/layers.h"
#include "engine/core/object.h"
#include "engine/physics/world.h"

namespace engine::physics
{

namespace
{
constexpr float LightPart = 0.1f;      // of the car's mass: what is lighter gives way to a wheel
constexpr float SteepestGround = 0.3f; // cosine; a steeper face carries like level ground
constexpr float Feeler = 0.9f;         // radii ahead of the middle and behind it, where a wheel looks for edges
constexpr float Bump = 0.01f;          // metres: less than that is no edge
constexpr int EdgeRounds = 6;          // halvings of the way to an edge

template <class F>
struct Finder : btBroadphaseAabbCallback
{
    F visit;
    explicit Finder(F visit) : visit(visit) {}
    bool process(const btBroadphaseProxy* proxy) override
    {
        visit(*static_cast<btCollisionObject*>(proxy->m_clientObject));
        return true;
    }
};
}

WheelGround::WheelGround(World& world, const Body& car, int layer, const btVector3& low, const btVector3& high)
{
    Finder finder([&](const btCollisionObject& object) {
        if (!object.hasContactResponse() || &object == &car.rigid) return;
        const bool givesWay = !object.isStaticOrKinematicObject() && IsBody(object) &&
                              BodyOf(object)->form.mass < car.form.mass * LightPart;
        if (givesWay) return;
        ForEachPart(object, [&](Part& part) {
            if (layers::Collide(layer, part.Layer())) candidates.push_back({&part, part.WorldPlace()});
        });
    });
    world.Broadphase().aabbTest(low, high, finder);
}

// What a ray finds so far ahead of the wheel's middle. Where there is nothing, the ground is as low as it looks.
WheelGround::Spot WheelGround::Drop(const Disc& wheel, float ahead) const
{
    const btVector3 from = wheel.top + wheel.up * wheel.radius + wheel.ahead * ahead;
    const float way = 2 * wheel.radius + wheel.length;
    RayHit hit;
    Spot spot;
    for (const auto& [part, place] : candidates)
        if (RayMeets(*part->shape, place, from, from - wheel.up * way, hit)) spot.part = part;
    spot.height = wheel.radius - hit.fraction * way;
    spot.isFace = spot.part && hit.normal.dot(wheel.up) < SteepestGround;
    spot.normal = spot.isFace ? wheel.up : hit.normal;
    spot.lift = spot.height + std::sqrt(wheel.radius * wheel.radius - ahead * ahead);
    return spot;
}

// Halves the way between low and high ground until the edge between them is found.
WheelGround::Spot WheelGround::FindEdge(const Disc& wheel, const Spot& low, float reach, const Spot& high) const
{
    Spot edge = high;
    float before = 0, behind = reach;
    for (int round = 0; round < EdgeRounds; ++round)
    {
        const float middle = (before + behind) / 2;
        const Spot spot = Drop(wheel, middle);
        if (spot.height > (low.height + high.height) / 2)
            behind = middle, edge = spot;
        else
            before = middle;
    }
    if (edge.isFace) edge.lift += high.height - edge.height;
    edge.normal = wheel.up;
    return edge;
}

std::optional<WheelGround::Contact> WheelGround::Lower(const Disc& wheel) const
{
    const float reach = Feeler * wheel.radius;
    const Spot middle = Drop(wheel, 0), behind = Drop(wheel, -reach), ahead = Drop(wheel, reach);
    Spot best = middle;
    const float bend = behind.height + ahead.height - 2 * middle.height; // none where it is even, or a slope
    if (middle.isFace || std::abs(bend) > Bump)
        for (const auto& [at, end] : {std::pair(-reach, &behind), std::pair(reach, &ahead)})
        {
            // What is higher than the wheel's middle is a wall.
            if (end->height < middle.height + Bump || end->height > 0) continue;
            const Spot edge = FindEdge(wheel, middle, at, *end);
            if (edge.lift > best.lift) best = edge;
        }
    if (!best.part || best.lift < -wheel.length) return {};
    return Contact{best.part, wheel.top + wheel.up * (best.lift - wheel.radius), best.normal, -best.lift};
}

}

/*
 * Finds the ground with rays, to set down spots, walkers and waiting people. Where a ray hits
 * nothing, the place stays as it was given.
 */
#include "vehicle/characters/ground_probe.h"

#include "engine/physics/physics.h"

namespace ground
{

constexpr float Lift = 0.1f; // metres above the ground, so that nothing sinks into it
constexpr float Above = 5;   // where rays begin
constexpr float SettleDepth = 10;

void Settle(Object& spot, LayerMask mask)
{
    // Starts above the spot, so that one placed slightly under the ground still finds it.
    const Ray ray{spot.Position() + Up * Above, -spot.Up()};
    if (const auto hit = physics::Raycast(ray, SettleDepth, mask)) spot.SetPosition(hit->point + Up * Lift);
}

void Climb(Object& walker, float most)
{
    constexpr float Reach = 0.6f; // metres up and down
    const Vector3 place = walker.Position();
    if (const auto hit = physics::Raycast({place + Up * Reach, -Up}, 2 * Reach))
        walker.SetPosition({place.x, MoveToward(place.y, hit->point.y, most), place.z});
}

Vector3 Below(const Object& spot, Vector3 point, float depth, LayerMask mask)
{
    // The depth counts from the start of the ray, 5 metres up: a depth of 10 reaches 5 metres
    // below the point.
    const Ray ray{spot.ToWorld(point) + Up * Above, -Up};
    const auto hit = physics::Raycast(ray, depth, mask);
    return hit ? spot.ToLocal(hit->point + Up * Lift) : point;
}

Vector3 WaitPoint::In(const Object& spot, LayerMask mask) const
{
    const float ahead = side == VehicleSide::RIGHT ? distance : -distance;
    return Below(spot, {0, height, ahead}, depth, mask);
}

}

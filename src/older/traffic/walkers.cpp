/*
 * Destroys objects that touch a boundary, and pushes walkers towards their waypoints by force. A
 * walker turns to its current waypoint in each fixed step; only a trigger tagged "way" chooses
 * another, so coming near a point changes nothing by itself.
 */
#include "older/traffic/walkers.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include <charconv>

SCENE_FIELDS(BoundaryScript)
SCENE_FIELDS(pedestrianNew, waypoints, currentWaypoint)
SCENE_NEEDS(pedestrianNew, waypoints)
SCENE_FIELDS(TrainColorChange, mat1, mat2, ren1, ren2)
SCENE_FIELDS(Chaser)

void BoundaryScript::OnTriggerEnter(Collider& other)
{
    if (other.Owner().tag.find("Boundary") != std::string::npos) Owner().Destroy();
}

void pedestrianNew::OnFixedStep()
{
    constexpr float Turning = 2, Push = 5000; // per second; newtons for each second of a step
    auto* body = Get<RigidBody>();
    if (!body || currentWaypoint < 0 || currentWaypoint >= std::ssize(waypoints) || !waypoints[currentWaypoint]) return;
    Vector3 way = waypoints[currentWaypoint]->Position() - Owner().Position();
    // Height is ignored, so a higher or lower waypoint doesn't tip the walker over.
    way.y = 0;
    if (way != Vector3(0))
        Owner().SetRotation(glm::slerp(Owner().Rotation(), LookRotation(way), Turning * time::Delta()));
    body->AddForce(Owner().Forward() * (Push * time::Delta()));
}

void pedestrianNew::OnTriggerEnter(Collider& other)
{
    if (!other.Owner().HasTag("way")) return;
    const std::string& name = other.Owner().name;
    int number = 0;
    // Leading digits are enough: "12b" gives 12, while "b12" gives none and keeps the current
    // waypoint.
    if (std::from_chars(name.data(), name.data() + name.size(), number).ec != std::errc() || number < 0) return;
    // A number past the end starts over: with 5 waypoints, "5" leads to 0.
    currentWaypoint = number < std::ssize(waypoints) ? number : 0;
}

// Vehicle dynamics: suspension and tyre forces of all wheels, with the ground found below them, in every physics step.
#pragma once

#include "engine/physics/wheel_collider.h"

#include <optional>
#include <vector>

class btRigidBody;

namespace engine::physics
{

class World;
class WheelGround;
struct Body;

class Wheels
{
public:
    void Add(WheelCollider& wheel) { wheels.push_back(&wheel); }
    void Remove(WheelCollider& wheel) { std::erase(wheels, &wheel); }

    // To be called when all other forces of the step are known.
    void Step(World& world, float step);

private:
    struct Motion;
    struct Rim;
    struct Contact;

    static void Step(World& world, Body& body, float step);
    static std::optional<Contact> Touch(const WheelGround& ground, const Body& body, WheelCollider& wheel, float step);
    static void Push(btRigidBody& rigid, Motion& motion, std::vector<Contact>& contacts, float weight, float step);
    static bool HasNews(const WheelCollider& wheel);

    std::vector<WheelCollider*> wheels; // in order of arrival
};

}

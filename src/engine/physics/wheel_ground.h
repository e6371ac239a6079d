// Ground contact of a car's wheels, by ray casts: a wheel climbs a kerb as a disc does.
#pragma once

#include "engine/physics/shape.h"

#include <optional>
#include <vector>

namespace engine::physics
{

class World;
struct Body;
struct Part;

class WheelGround
{
public:
    // Looks at what is within these bounds, as of the last step.
    WheelGround(World& world, const Body& car, int layer, const btVector3& low, const btVector3& high);

    // A wheel as a disc, with its middle where the spring is fully in.
    struct Disc
    {
        btVector3 top, up, ahead;
        float radius;
        float length; // of its way down
    };
    struct Contact
    {
        Part* part;
        btVector3 point; // the lowest of the wheel
        btVector3 normal;
        float travel; // metres from the top to where the wheel touches; below 0 where it should be higher up
    };
    // Lowers a wheel until it touches. It climbs a kerb from the kerb's edge on.
    std::optional<Contact> Lower(const Disc& wheel) const;

private:
    struct Spot
    {
        Part* part = nullptr;
        float height = 0; // above the top
        btVector3 normal;
        bool isFace = false; // of a kerb: the ray went down beside its edge
        float lift = 0;      // the height of the wheel's middle when it rests here
    };
    Spot Drop(const Disc& wheel, float ahead) const;
    Spot FindEdge(const Disc& wheel, const Spot& low, float reach, const Spot& high) const;

    struct Candidate
    {
        Part* part;
        btTransform place;
    };
    std::vector<Candidate> candidates;
};

}

// Interpolation of rigid bodies: pictures come more often than physics steps. From the frame hooks to the picture, a body's
// object is on its way between the last two steps; before and after, it is where the last one has put it.
#pragma once

#include "engine/core/math.h"

#include <vector>

namespace engine::physics
{

struct Body;

class Interpolation
{
public:
    void Begin(Body& body, float share); // of the way, 0..1
    void End();
    void End(const Body& body);

private:
    struct OnTheWay
    {
        Body* body;
        Vector3 position; // of its object, in the parent
        Quaternion rotation;
        unsigned moves = 0; // of the object, once it is on its way
    };
    static void PutBack(const OnTheWay& way);

    std::vector<OnTheWay> onTheWay;
};

}

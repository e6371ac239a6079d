// While one lives, depths are 0 at the far end and 1 right before the eye. With floats they are then as fine for what is far away as
// for what is near: two faces a millimetre apart don't flicker at 100 metres, nor from a driver's seat, whose dashboard is so near.
#pragma once

#include "engine/core/math.h"

namespace engine::gl
{

class FarDepths
{
public:
    FarDepths();
    ~FarDepths();
    FarDepths(const FarDepths&) = delete;

    static Matrix4 Of(const Matrix4& projection); // what to draw with
    // By what the distance along the view follows from a depth: y / (depth - x)
    static Vector2 Terms(const Matrix4& projection);
};

}

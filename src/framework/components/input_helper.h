// Where in the world the player points, with the first finger or the mouse.
#pragma once

#include "framework/display/position_helper.h"

namespace framework::InputHelper
{

// Zero without a pointer, or where the main camera sees none of the plane.
Vector3 GetMousePositionOnPlane(const PositionHelper::Plane& plane);
inline Vector3 GetMousePositionOnXzPlane(float y = 0)
{
    return GetMousePositionOnPlane({PositionHelper::XzPlane.normal, {0, y, 0}});
}

}

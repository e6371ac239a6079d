#include "framework/components/input_helper.h"

#include "engine/input/input.h"

Vector3 framework::InputHelper::GetMousePositionOnPlane(const PositionHelper::Plane& plane)
{
    const auto& touches = input::Touches();
    const auto pointer = touches.empty() ? input::MousePosition() : std::optional(touches[0].position);
    return pointer ? PositionHelper::GetPositionOnPlane(*pointer, plane) : Vector3(0);
}

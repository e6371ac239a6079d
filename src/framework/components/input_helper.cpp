#include "framework/components/input_helper.h"

#include "engine/input/input.h"

engine::Vector3 framework::InputHelper::GetMousePositionOnPlane(const PositionHelper::Plane& plane)
{
    const auto& touches = engine::input::Touches();
    const auto pointer = touches.empty() ? engine::input::MousePosition() : std::optional(touches[0].position);
    return pointer ? PositionHelper::GetPositionOnPlane(*pointer, plane) : engine::Vector3(0);
}

#include "vehicle/steering_arrows.h"

#include "engine/core/field_types.h"
#include "engine/ui/control.h"

SCENE_FIELDS(SteeringArrows, left, right, steered)
SCENE_NEEDS(SteeringArrows, left, right)

void SteeringArrows::OnFrame()
{
    const int now = (right && right->IsPointerDown()) - (left && left->IsPointerDown());
    if (now != std::exchange(direction, now)) steered(static_cast<float>(now));
}

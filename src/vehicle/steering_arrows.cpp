#include "vehicle/steering_arrows.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/control.h"

SCENE_FIELDS(SteeringArrows, left, right, steered)
SCENE_NEEDS(SteeringArrows, left, right)

namespace
{
// Parts of the full lock for each second that an arrow is held: at first, and what half a lock adds to it.
constexpr float Gentle = 1.2f, Growth = 3;
}

void SteeringArrows::OnFrame()
{
    const int direction = (right && right->IsPointerDown()) - (left && left->IsPointerDown());
    const float held = direction * amount > 0 ? std::abs(amount) : 0; // the other way begins from the middle
    const float now = direction * std::min(held + (Gentle + Growth * held) * time::Delta(), 1.0f);
    if (now != std::exchange(amount, now)) steered(now);
}

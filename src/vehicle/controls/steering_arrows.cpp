#include "vehicle/controls/steering_arrows.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/control.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(SteeringArrows, left, right, steered)
SCENE_NEEDS(SteeringArrows, left, right)

namespace
{
constexpr float Comfortable = 6; // metres per second squared to the side
constexpr float TurnTime = 0.6f; // seconds from straight ahead to there
}

void SteeringArrows::OnFrame()
{
    const int direction = (right && right->IsPointerDown()) - (left && left->IsPointerDown());
    const float held = direction * amount > 0 ? std::abs(amount) : 0; // the other way begins from the middle
    const auto level = LevelController::Instance();
    const float most = level && level->myCar ? level->myCar->SteerFor(Comfortable) : 1;
    const float now = direction * std::min(held + most / TurnTime * time::Delta(), most);
    if (now != std::exchange(amount, now)) steered(now);
}

#include "rules/goals/tight_bay.h"

#include "rules/goals/main_parker.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/driving/custom_player_controller.h"

SCENE_FIELDS(TightBay, touched)

void TightBay::OnFrame()
{
    constexpr float Near = 9; // metres
    const Object* car = PlayerCar();
    const auto* body = car ? car->Get<CustomPlayerController>() : nullptr;
    if (!body || std::exchange(heard, body->crashedAt) == body->crashedAt) return;
    if (glm::distance(car->Position(), Owner().Position()) > Near) return;
    judge::Warn(Notice::Of(touched));
    if (auto* goal = Get<MainParker>()) goal->NotificationMessage = touched;
}

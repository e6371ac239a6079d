#include "rules/goals/tight_bay.h"

#include "rules/goals/main_parker.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(TightBay, touched)

void TightBay::OnFrame()
{
    constexpr float Near = 9; // metres
    const Object* car = PlayerCar();
    if (!car) return;
    const int before = std::exchange(health, LevelController::Instance()->currentDamage);
    if (health >= before || glm::distance(car->Position(), Owner().Position()) > Near) return;
    judge::Warn(Notice::Of(touched));
    if (auto* goal = Get<MainParker>()) goal->NotificationMessage = touched;
}

#include "rules/goals/tight_bay.h"

#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/driving/custom_player_controller.h"

SCENE_FIELDS(TightBay, touched)

void TightBay::OnFrame()
{
    constexpr float Near = 14; // metres: also on the way to it
    const Object* car = PlayerCar();
    const auto* body = car ? car->Get<CustomPlayerController>() : nullptr;
    if (!body || std::exchange(heard, body->crashedAt) == body->crashedAt) return;
    if (glm::distance(car->Position(), Owner().Position()) > Near) return;
    judge::Blame(judge::Rule::Crash, Notice::Of(touched), &Owner());
    judge::Warn(Notice::Of(touched).About(judge::latest.number)); // also where the city has judged it already
}

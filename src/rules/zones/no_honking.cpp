#include "rules/zones/no_honking.h"

#include "rules/player_car.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(NoHonking, at, reach, rule, message)
SCENE_NEEDS(NoHonking, at)

void NoHonking::OnStart()
{
    const Object* car = PlayerCar();
    if (auto* rig = car ? car->Get<Cars>() : nullptr) rig->honked.Add(this, &NoHonking::Hear);
}

void NoHonking::Hear()
{
    if (hasJudged || !Owner().IsActive() || !at->IsActive()) return;
    const Vector3 from = at->ToLocal(PlayerCar()->Position());
    if (from.z > 0 || glm::length(from) > reach) return;
    hasJudged = true;
    judge::Blame(rule, Notice::Of(message), &Owner());
    judge::LoseIfHealthIsGone();
}

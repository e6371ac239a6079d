#include "play/hud/limit_sign.h"

#include "rules/zones/judge.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(LimitSign, number, speedRing, tooFast)
SCENE_NEEDS(LimitSign, number, speedRing)

void LimitSign::OnCreate() { usual = speedRing->color; }

void LimitSign::OnFrame()
{
    const auto level = LevelController::Instance();
    const int limit = level && level->myCar ? judge::SpeedLimitHere() : 0;
    Owner().Get<engine::Group>()->SetShown(limit > 0);
    const bool speeds =
        limit > 0 && level->myCar->speed >= static_cast<float>(limit + 1); // the speedometer rounds down
    speedRing->color = speeds ? tooFast : usual;
    if (limit > 0) number->SetText(limit);
}

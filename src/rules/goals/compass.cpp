#include "rules/goals/compass.h"

#include "engine/core/field_types.h"
#include "rules/goals/main_parker.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(Compass, arrowY)

void Compass::OnStart()
{
    Owner().SetLocalPosition({0, arrowY, 1.885f});
    Owner().SetLocalScale(Vector3(1.5f));
}

void Compass::OnLateFrame()
{
    const auto level = LevelController::Instance();
    if (!level || !level->currentParkingspot) return;
    const auto* goal = level->currentParkingspot->Get<MainParker>();
    const Object& target = goal && goal->myCheckPoint ? *goal->myCheckPoint : *level->currentParkingspot;
    Owner().LookAt({target.Position().x, Owner().Position().y, target.Position().z});
    Owner().SetLocalAngles({0, Owner().LocalAngles().y, 0}); // it leans with the car
}

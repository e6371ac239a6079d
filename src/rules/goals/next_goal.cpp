#include "rules/goals/next_goal.h"

#include "engine/core/field_types.h"
#include "rules/goals/main_parker.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(NextGoal, isNext)

void NextGoal::OnFrame()
{
    const auto level = LevelController::Instance();
    const bool comesLater = Get<MainParker>()->myParkingNumber > 0;
    if (!level || (comesLater && level->currentParkingspot.Get() != &Owner())) return;
    SetEnabled(false);
    isNext();
}

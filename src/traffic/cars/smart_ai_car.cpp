#include "traffic/cars/smart_ai_car.h"

SCENE_FIELDS(SmartAICar, isActive, followSignals)
SCENE_OPERATIONS(SmartAICar, ResetCar)

void SmartAICar::OnCreate() { initData = {Owner().LocalPosition(), Owner().LocalAngles(), passed}; }

void SmartAICar::ResetCar()
{
    Owner().SetLocalPosition(initData.InitialPosition);
    Owner().SetLocalAngles(initData.InitialRotation);
    if (const auto* roads = city::RoadGraph::Current())
        StartAt(roads->NearestLane(Owner().Position(), Owner().Forward()), initData.InitialPoint);
}

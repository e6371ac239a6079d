#include "races/opponent_driver.h"

#include "engine/core/time.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(OpponentSettings, resetWhenStuck, resetToRoute)
SCENE_FIELDS(OpponentVehicle, topSpeed)
SCENE_FIELDS(OpponentDriver, settings, vehicle, ghost)
SCENE_OPERATIONS(OpponentDriver, StopDriving, StartDriving, DriveToEndPoint, SetTopSpeed)

void OpponentDriver::StopDriving()
{
    if (canStop) Hold(*this);
}

void OpponentDriver::StartDriving() { Release(*this); }

void OpponentDriver::DriveToEndPoint()
{
    SetTopSpeed(20);
    hasFinished = true;
}

void OpponentDriver::OnFrame()
{
    if (!hasFinished) return;
    for (auto* part : Owner().GetAllInChildren<MeshRenderer>()) requestFade(*part, ghost);
}

void OpponentDriver::SetTopSpeed(float speed) { topSpeed = speed / ShownSpeed(1); }

void OpponentDriver::OnFixedStep()
{
    // Nobody sets off before the player may.
    if (const auto level = LevelController::Instance())
        level->currentGameState == AllGameStates::WAITING ? Hold(*level) : Release(*level);
    RoadCar::OnFixedStep();
    // Others who stand in his way for good would end the race.
    constexpr float Patience = 20;
    const traffic::Driver* driver = Driver();
    const bool isBlocked = driver && driver->stood > 0 && driver->reason == traffic::Reason::Front && !IsHeld();
    stuck = isBlocked ? stuck + time::Delta() : 0;
    if (stuck < Patience || !settings.resetWhenStuck || !settings.resetToRoute || PassedWaypoints() >= Waypoints())
        return;
    stuck = 0;
    const Object& next = *waypointsContainer->Owner().Children()[PassedWaypoints()];
    if (const auto* roads = city::RoadGraph::Current())
        StartAt(roads->NearestLane(next.Position(), next.Position() - Owner().Position()), PassedWaypoints());
}

#include "races/opponent_driver.h"

#include "engine/core/time.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(OpponentSettings, resetWhenStuck, resetToRoute)
SCENE_FIELDS(OpponentVehicle, topSpeed, seconds)
SCENE_FIELDS(OpponentDriver, settings, vehicle, ghost)
SCENE_OPERATIONS(OpponentDriver, StopDriving, StartDriving, DriveToEndPoint, SetTopSpeed)

void OpponentDriver::StopDriving()
{
    if (canStop) Hold(*this);
}

void OpponentDriver::StartDriving() { Release(*this); }

void OpponentDriver::DriveToEndPoint() { hasFinished = true; }

void OpponentDriver::OnFrame()
{
    if (!hasFinished) return;
    for (auto* part : Owner().GetAllInChildren<MeshRenderer>()) requestFade(*part, ghost);
}

void OpponentDriver::SetTopSpeed(float speed) { allowed = speed / ShownSpeed(1); }

// Seconds. A bus loses time in every corner, so the opponent takes more of it too.
float OpponentDriver::Planned() const
{
    constexpr float Long = 7, Slower = 1.2f; // metres; times
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    return vehicle.seconds * (player && player->form.length > Long ? Slower : 1);
}

// The opponent makes good for what bends, lights and a weakness have cost.
float OpponentDriver::Pace() const
{
    constexpr float Slowest = 6, Bends = 1.2f; // metres per second; times what would do on a straight road
    if (vehicle.seconds <= 0 || left <= 0) return allowed;
    const float rest = std::max(Planned() - driven, 1.0f);
    return std::min(std::max(left / rest * Bends, Slowest), allowed);
}

// The opponent waits a little for the player, while there is time for that. Else a detour would cost nothing.
float OpponentDriver::Ease() const
{
    constexpr float Near = 12, Far = 60, Most = 0.25f, Spurt = 150; // metres, and a share of the speed
    constexpr float Reserve = 0.08f;                                // of the time, for bends and junctions near the end
    const bool isLate = left * Planned() > way * (Planned() * (1 - Reserve) - driven);
    return left < Spurt || isLate ? 1 : 1 - Most * Clamp01((lead - Near) / (Far - Near));
}

// Metres to the last point of the way, as the crow flies; far away while others come before it.
float OpponentDriver::ToEnd() const
{
    constexpr float Far = 1000, There = 5;
    if (Waypoints() == 0 || PassedWaypoints() < Waypoints() - 1) return Far;
    const Vector3 way = waypointsContainer->Owner().Children().back()->Position() - Owner().Position();
    const float distance = glm::length(city::Flat(way));
    return distance < There && glm::dot(way, Owner().Forward()) < 0 ? 0 : distance;
}

void OpponentDriver::OnFixedStep()
{
    // Not before the player may set off.
    const auto level = LevelController::Instance();
    const bool waits = level && level->currentGameState == AllGameStates::WAITING;
    if (level) waits ? Hold(*level) : Release(*level);
    if (!waits) driven += time::Delta();
    way = std::max(way, left);
    constexpr float Braking = 2, Crawl = 0.6f; // into the place at the finish
    const float toEnd = ToEnd();
    topSpeed = std::min(Pace() * Ease(), std::max(std::sqrt(2 * Braking * toEnd), Crawl));
    if (toEnd < 0.3f) Hold(*this);
    RoadCar::OnFixedStep();
    // Cars that stand in the way for good would end the race.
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

#include "races/race_progress.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(RaceProgress)

// The way left never grows: past the finish, the road leads there once more around the town.
void WayToFinish::Measure(const Object& car, const std::vector<const Object*>& goals)
{
    const auto* roads = city::RoadGraph::Current();
    if (!roads || goals.empty()) return;
    city::LanePlace here = roads->NearestLane(car.Position(), car.Forward());
    float metres = 0;
    for (const Object* goal : goals)
    {
        const city::LanePlace there = roads->NearestLane(goal->Position());
        const auto route = roads->FindRoute(here, there);
        if (!route) return;
        metres += route->length;
        here = there;
    }
    if (all == 0) all = left = metres;
    left = std::min(left, metres);
}

bool RaceProgress::IsRunning() const
{
    const auto level = LevelController::Instance();
    return level && level->myCar && level->currentGameState == AllGameStates::INGAME;
}

void RaceProgress::OnFrame()
{
    constexpr float Pause = 0.2f; // seconds
    wait -= time::Delta();
    auto* rival = Get<OpponentDriver>();
    if (!rival || !IsRunning() || wait > 0) return;
    wait = Pause;

    const auto level = LevelController::Instance();
    player.Measure(level->myCar->Owner(), level->GoalsAhead());
    std::vector<const Object*> goals;
    for (int i = rival->PassedWaypoints(); i < rival->Waypoints(); ++i)
        goals.push_back(rival->waypointsContainer->Owner().Children()[i]);
    opponent.Measure(Owner(), goals);
    rival->left = opponent.left;
    rival->lead = (opponent.Share() - player.Share()) * player.all; // on a round, one of them has a few metres more
}

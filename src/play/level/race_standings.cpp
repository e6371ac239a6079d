#include "play/level/race_standings.h"

#include "city/road_graph.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "play/level/game_play_manager.h"
#include "play/results/race_result_panel.h"
#include "races/multiplayer_ai_spawner.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(RaceRow, Flag, Way, Points)
SCENE_FIELDS(RaceStandings, Panel, Player, Opponent)
SCENE_NEEDS(RaceStandings, Panel)

// Nobody's way gets longer: past the finish, the road leads there once more around the town.
void RaceRow::Measure(const Object& car, const std::vector<const Object*>& goals)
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

void RaceRow::Show(const RaceDriver& driver) const
{
    Way->fillAmount = Share();
    const int points = driver.Total(KRVGameConstants::HealthPoint);
    Points->SetText(fmt::format("{}%", ScorePercent(points, RaceResultPanel::ScoreTarget)));
}

void RaceStandings::OnStart()
{
    Panel->SetActive(false);
    Player.Flag->sprite = KRVGameConstants::CurrentFlag();
}

void RaceStandings::OnFrame()
{
    constexpr float Pause = 0.2f; // seconds
    const auto level = GamePlayManager::Instance();
    const auto rivals = MultiplayerAISpawner::Instance();
    OpponentDriver* rival = rivals ? rivals->SpawnedAICar.Get() : nullptr;
    const bool isRunning = level && level->myCar && rival && level->currentGameState == AllGameStates::INGAME;
    if (Panel->IsActive() != isRunning) Panel->SetActive(isRunning);
    wait -= time::Delta();
    if (!isRunning || wait > 0) return;
    wait = Pause;

    std::vector<const Object*> goals;
    for (const auto& goal : level->allParkings)
        if (goal->IsEnabled()) goals.push_back(&goal->Owner());
    Player.Measure(level->myCar->Owner(), goals);
    goals.clear();
    for (int i = rival->PassedWaypoints(); i < rival->Waypoints(); ++i)
        goals.push_back(rival->waypointsContainer->Owner().Children()[i]);
    Opponent.Measure(rival->Owner(), goals);
    rival->left = Opponent.left;
    rival->lead = (Opponent.Share() - Player.Share()) * Player.all; // on a round, one of them has a few metres more

    const auto [player, opponent] = level->RaceDrivers();
    Player.Show(player);
    Opponent.Show(opponent);
}

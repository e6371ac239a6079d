#include "rules/zones/light_change.h"

#include "city/city.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "races/multiplayer_ai_spawner.h"
#include "races/opponent_driver.h"
#include "rules/player_car.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(LightChange, to)
SCENE_FIELDS(GreenWave, after)

namespace
{

// The others get their yellow first, so that the junction is empty by then. False: they are about to go, so ask again.
bool TurnGreen(const city::Lane& way)
{
    using city::Signal;
    const auto shown = [&](int group) {
        return city::RoadGraph::Current()->SignalAt(way.junction, group, time::Now());
    };
    const int others = city::OthersThan(way.signal);
    const bool isNext = way.signal == city::Late && shown(0) == Signal::Green;
    if (shown(way.signal) == Signal::Green)
        city::City::ChangeLights(way.junction, way.signal, Signal::Green); // and stays so
    else if (shown(others) == Signal::Green || shown(others) == Signal::RedYellow)
        city::City::ChangeLights(way.junction, others, Signal::Yellow);
    else if (isNext && shown(way.signal) == Signal::Red)
        city::City::ChangeLights(way.junction, way.signal, Signal::RedYellow);
    return shown(way.signal) == Signal::Green || (shown(others) == Signal::Yellow && way.signal != city::Late);
}

}

void LightChange::OnTriggerEnter(Collider& other)
{
    if (to != city::Signal::Green) Change(other);
}

void LightChange::OnTriggerStay(Collider& other)
{
    if (to == city::Signal::Green) Change(other);
}

void LightChange::Change(const Collider& other)
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const bool isRacing = IsPlayerCar(other) || other.Owner().GetInParents<OpponentDriver>();
    if (!isRacing || !roads) return;
    const city::LanePlace place = roads->NearestLane(Owner().Position(), Owner().Forward());
    if (!place || roads->lanes[place.lane].rule != city::Rule::Lights) return;
    const city::Lane& way = roads->lanes[roads->lanes[place.lane].next[0]];
    if (to == city::Signal::Green)
        TurnGreen(way);
    else if (roads->SignalAt(way.junction, way.signal, time::Now()) == city::Signal::Green)
        city::City::ChangeLights(way.junction, way.signal, to);
}

void GreenWave::OnFixedStep()
{
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    if (!drivers) return;
    constexpr float Resting = 0.3f; // metres per second
    const traffic::Guest* car = drivers->Player();
    stands = car && PlayerVelocity() < Resting ? stands + time::Delta() : 0;
    constexpr double Asleep = 40; // seconds: others, too, want to get through where he doesn't use his green
    const bool hasSlept = stands > time::Now() - player.at;
    if (car && stands >= after && !(hasSlept && time::Now() < player.at + Asleep)) LetThrough(car->place, player);
    const auto race = MultiplayerAISpawner::Instance();
    const traffic::Driver* rival = race && race->SpawnedAICar ? race->SpawnedAICar->Driver() : nullptr;
    if (rival) LetThrough({rival->lane, rival->at}, opponent);
}

void GreenWave::LetThrough(const city::LanePlace& place, Turn& turn)
{
    constexpr float Ahead = 90; // metres before the line
    constexpr double Wait = 12; // seconds: less than it stays green
    if (!place) return;
    const std::vector<city::Lane>& lanes = city::RoadGraph::Current()->lanes;
    int lane = place.lane;
    float start = -place.distance; // metres from the car to its beginning
    while (lanes[lane].rule != city::Rule::Lights && lanes[lane].next.size() == 1 && start < Ahead) // beyond rails
        start += lanes[lane].line.Length(), lane = lanes[lane].next[0];
    const city::Lane& here = lanes[lane];
    if (here.rule != city::Rule::Lights || start + here.stopLine > Ahead) return;
    if (lane == turn.lane && time::Now() < turn.at + Wait) return;
    const city::Lane& way = lanes[here.next[0]];
    if (city::RoadGraph::Current()->junctions[way.junction].isDirected || TurnGreen(way)) turn = {lane, time::Now()};
}

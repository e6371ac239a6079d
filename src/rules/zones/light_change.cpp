#include "rules/zones/light_change.h"

#include "city/city.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "races/multiplayer_ai_spawner.h"
#include "races/opponent_driver.h"
#include "rules/player_car.h"

SCENE_FIELDS(LightChange, to)
SCENE_FIELDS(GreenWave)

void LightChange::OnTriggerEnter(Collider& other)
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const bool isRacing = IsPlayerCar(other) || other.Owner().GetInParents<OpponentDriver>();
    if (!isRacing || !roads) return;
    const city::LanePlace place = roads->NearestLane(Owner().Position(), Owner().Forward());
    if (!place || roads->lanes[place.lane].rule != city::Rule::Lights) return;
    const city::Lane& way = roads->lanes[roads->lanes[place.lane].next[0]];
    const bool isGreen = roads->SignalAt(way.junction, way.signal, time::Now()) == city::Signal::Green;
    if (to == city::Signal::Green)
        city::City::ChangeLights(way.junction, way.signal, isGreen ? to : city::Signal::RedYellow);
    else if (isGreen)
        city::City::ChangeLights(way.junction, way.signal, to);
}

void GreenWave::OnFixedStep()
{
    if (!city::RoadGraph::Current()) return;
    if (const Object* car = PlayerCar()) LetThrough(*car, player);
    const auto race = MultiplayerAISpawner::Instance();
    if (race && race->SpawnedAICar) LetThrough(race->SpawnedAICar->Owner(), opponent);
}

void GreenWave::LetThrough(const Object& car, Turn& turn)
{
    constexpr float Ahead = 60; // metres before the line
    constexpr double Wait = 20; // seconds
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const city::LanePlace place = roads->NearestLane(car.Position(), car.Forward());
    if (!place || (place.lane == turn.lane && time::Now() < turn.at + Wait)) return;
    const city::Lane& here = roads->lanes[place.lane];
    if (here.rule != city::Rule::Lights || here.stopLine - place.distance > Ahead) return;
    turn = {place.lane, time::Now()};
    const city::Lane& way = roads->lanes[here.next[0]];
    if (roads->junctions[way.junction].isDirected) return;
    const bool isGreen = roads->SignalAt(way.junction, way.signal, time::Now()) == city::Signal::Green; // and stays so
    city::City::ChangeLights(way.junction, way.signal, isGreen ? city::Signal::Green : city::Signal::RedYellow);
}

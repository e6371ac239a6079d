#include "rules/zones/light_change.h"

#include "city/city.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"

SCENE_FIELDS(LightChange, to)

void LightChange::OnTriggerEnter(Collider& other)
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!IsPlayerCar(other) || !roads) return;
    const city::LanePlace place = roads->NearestLane(Owner().Position(), Owner().Forward());
    if (!place || roads->lanes[place.lane].rule != city::Rule::Lights) return;
    const city::Lane& way = roads->lanes[roads->lanes[place.lane].next[0]];
    const bool isGreen = roads->SignalAt(way.junction, way.signal, time::Now()) == city::Signal::Green;
    if (to == city::Signal::Green)
        city::City::ChangeLights(way.junction, way.signal, isGreen ? to : city::Signal::RedYellow);
    else if (isGreen)
        city::City::ChangeLights(way.junction, way.signal, to);
}

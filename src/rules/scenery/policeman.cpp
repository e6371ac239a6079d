#include "rules/scenery/policeman.h"

#include "city/city.h"
#include "engine/core/time.h"
#include "rules/player_car.h"

using city::Signal;

SCENE_FIELDS(Policeman, light, figure, line)
SCENE_NEEDS(Policeman, light, figure, line)
SCENE_OPERATIONS(Policeman, Stop, LetGo)

namespace
{

// Between the cars that drive straight on: in a bend that isn't quite the middle of the junction.
Vector3 BetweenCars(const city::RoadGraph& roads, const city::Junction& junction)
{
    constexpr float Step = 0.4f, Reach = 1.6f; // metres
    const auto room = [&](Vector3 place) {
        float nearest = junction.radius;
        for (const int way : junction.ways)
            for (float at = 0; at < roads.lanes[way].line.Length(); at += Step)
                nearest = std::min(nearest, glm::distance(roads.lanes[way].line.At(at), place));
        return nearest;
    };
    Vector3 best = junction.position;
    float most = room(best);
    for (float x = -Reach; x <= Reach; x += Step)
        for (float z = -Reach; z <= Reach; z += Step)
            if (const float other = room(junction.position + Vector3(x, 0, z)); other > most + 0.05f)
                best = junction.position + Vector3(x, 0, z), most = other;
    return best;
}

}

void Policeman::OnCreate()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* street = Owner().Parent();
    if (!roads || !street) return;
    const city::LanePlace here = roads->NearestLane(street->Position(), street->Forward());
    if (!here || roads->lanes[here.lane].rule != city::Rule::Lights) return;
    const city::Lane& way = roads->lanes[roads->lanes[here.lane].next[0]];
    light->junction = way.junction;
    light->signal = way.signal;
    Owner().SetPosition(BetweenCars(*roads, roads->junctions[way.junction]));
    city::City::PutOutLights(way.junction);
}

void Policeman::OnFrame()
{
    constexpr float Quickness = 110; // degrees per second
    // Metres from the line to the middle of a car that is on it as the policeman turns, and drives on.
    constexpr float Before = -4, Behind = 9;
    if (light->junction != city::None)
        light->Play(
            static_cast<int>(city::RoadGraph::Current()->SignalAt(light->junction, light->signal, time::Now())));
    const auto [type, seconds, withYellow] = light->Now();
    const bool mustStop = type == city::LightType::Red;
    turned = MoveToward(turned, mustStop && !withYellow ? 0 : 90, Quickness * time::Delta());
    Owner().SetLocalRotation(AngleAxis(turned, Up));
    figure->SetBool("Warn", type != city::LightType::Green && !AreOthersGoing());
    if (!hasStopped) return;
    const Object* car = PlayerCar();
    const float past = car ? line->ToLocal(car->Position()).z : Behind;
    const bool isOnLine = past > Before && past < Behind;
    if (!mustStop || !isOnLine) line->SetActive(mustStop);
}

bool Policeman::AreOthersGoing() const
{
    if (light->junction == city::None) return light->Now().type == city::LightType::Red && !light->Now().withYellow;
    return city::RoadGraph::Current()->SignalAt(light->junction, city::OthersThan(light->signal), time::Now()) ==
           Signal::Green;
}

void Policeman::Stop()
{
    hasStopped = true;
    const bool isTheirTurn = AreOthersGoing();
    Change(isTheirTurn, isTheirTurn ? Signal::Green : Signal::Yellow);
}

void Policeman::LetGo()
{
    if (AreOthersGoing()) Change(true, Signal::Yellow);
}

// In the city the others go along.
void Policeman::Change(bool forOthers, Signal to)
{
    if (light->junction != city::None)
        city::City::ChangeLights(light->junction, forOthers ? city::OthersThan(light->signal) : light->signal, to);
    else
        light->Play(static_cast<int>(forOthers ? (to == Signal::Green ? Signal::Red : Signal::RedYellow) : to));
}

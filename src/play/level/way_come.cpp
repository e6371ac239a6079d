#include "play/level/way_come.h"

#include "engine/physics/physics.h"
#include "rules/player_car.h"
#include "traffic/cars/traffic.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/people/smart_pedestrian.h"
#include "vehicle/controls/blinkers.h"

namespace
{

// Anything solid on the road that doesn't drive away.
bool IsTaken(Vector3 place, Vector3 way)
{
    constexpr float Height = 1.3f, Radius = 1, Spare = 0.5f; // metres
    const auto isInTheWay = [](const Collider* other) {
        return !other->isTrigger && &other->Owner().Root() != &PlayerCar()->Root();
    };
    const float end = CityDrivers::FormOfPlayers(*PlayerCar()).length / 2 + Spare - Radius;
    for (float ahead = -end; ahead < end + Radius; ahead += 2 * Radius)
    {
        const Vector3 middle = place + Up * Height + way * std::min(ahead, end);
        if (std::ranges::any_of(physics::OverlapSphere(middle, Radius), isInTheWay)) return true;
    }
    return false;
}

// People far from the car aren't solid.
bool HasPeople(Vector3 place, Vector3 way)
{
    constexpr float Ahead = 2, Beside = 0.8f; // metres around the car
    const traffic::CarForm form = CityDrivers::FormOfPlayers(*PlayerCar());
    return std::ranges::any_of(Crowd::Get().People(), [&](const SmartPedestrian* one) {
        const Vector3 to = one->Owner().Position() - place;
        return one->IsRunning() && std::abs(glm::dot(to, way)) < form.length / 2 + Ahead &&
               std::abs(glm::dot(to, city::RightOf(way))) < form.width / 2 + Beside;
    });
}

bool IsFree(Vector3 place, Vector3 way) { return !IsTaken(place, way) && !HasPeople(place, way); }

// None where it isn't in one.
city::LanePlace LaneOf(const Object& car, float beside, float along)
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const city::LanePlace here = roads.NearestLane(car.Position(), car.Forward());
    const bool isInIt = here && roads.lanes[here.lane].junction == city::None && here.apart < beside &&
                        glm::dot(roads.WayOf(here), car.Forward()) > along;
    return isInIt ? here : city::LanePlace();
}

}

void WayCome::Follow(VehicleControl& car)
{
    constexpr float Step = 4, Look = 0.5f;       // metres between two places, and between two looks for one
    constexpr float AtEdge = 3.5f, Along = 0.7f; // metres, and a cosine: such as for a siren
    if (isHeld && car.accel != 0)
    {
        isHeld = false;
        car.CarHandBrake(false);
    }
    if (!city::RoadGraph::Current()) return;
    const Vector3 position = car.Owner().Position();
    if (glm::distance(lookedAt, position) < Look) return;
    if (!places.empty() && glm::distance(End(), position) < Step) return;
    lookedAt = position;
    if (const city::LanePlace here = LaneOf(car.Owner(), AtEdge, Along)) places.push_back(here);
}

Vector3 WayCome::End() const
{
    return places.empty() ? Vector3(0) : city::RoadGraph::Current()->PositionOf(places.back());
}

bool WayCome::StandsWell(const Object& car)
{
    constexpr float Ahead = 4, Beside = 1.5f, Along = 0.9f; // metres, and a cosine
    return LaneOf(car, Beside, Along) && IsFree(car.Position() + car.Forward() * Ahead, car.Forward());
}

bool WayCome::PutBack(VehicleControl& car, Vector3 before, float metres)
{
    constexpr float Beside = 15, BeforeLine = 20, Least = 8; // metres
    if (places.empty()) return false;
    const float most = metres + 40; // else he would wonder where he is
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const auto apart = [&](const city::LanePlace& place) { return glm::distance(roads.PositionOf(place), before); };
    const auto nearest = std::ranges::min_element(places, {}, apart);
    const auto isAtStopLine = [&](const city::LanePlace& place) {
        const city::Lane& lane = roads.lanes[place.lane];
        return lane.rule != city::Rule::Free && lane.stopLine - place.distance < BeforeLine;
    };
    auto start = nearest;
    for (; start != places.begin() && (metres > 0 || isAtStopLine(*start)); --start)
        metres -= glm::distance(roads.PositionOf(*start), roads.PositionOf(start[-1]));

    std::vector<Vector3> cleared{car.Owner().Position()};
    for (auto place = start; place != places.end(); ++place) cleared.push_back(roads.PositionOf(*place));
    Traffic::MakeRoom(cleared, Beside);
    const auto isGood = [&](const city::LanePlace& place, bool mayBeAtLine) {
        return apart(place) > Least && apart(place) < most && (mayBeAtLine || !isAtStopLine(place)) &&
               IsFree(roads.PositionOf(place), roads.WayOf(place));
    };
    // Right behind a junction there is little room, and beyond it one would begin too far away.
    auto found = nearest;
    for (const bool mayBeAtLine : {false, true})
        if (found == nearest)
            found = std::find_if(start, nearest, [&](const auto& one) { return isGood(one, mayBeAtLine); });
    if (found == nearest) return false;
    SetDown(car, *found);
    places.erase(found + 1, places.end()); // it comes there again
    return true;
}

void WayCome::SetDown(VehicleControl& car, const city::LanePlace& place)
{
    constexpr float Drop = 0.3f; // metres
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    car.StopVehicle();
    car.ReverGearOn(false);
    for (Blinkers* side : FindComponents<Blinkers>()) side->StopBlinker(); // a press for the corner would put it out
    car.Owner().SetPlace(roads.PositionOf(place) + Up * Drop, LookRotation(roads.WayOf(place)));
    car.StartVehicle();
    car.CarHandBrake(true);
    isHeld = true;
}

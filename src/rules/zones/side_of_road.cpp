#include "rules/zones/side_of_road.h"

#include "engine/core/field_types.h"
#include "engine/core/math.h"
#include "rules/player_car.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(SideOfRoad)

void SideOfRoad::OnFixedStep()
{
    constexpr float Look = 0.5f;                                                   // metres between two looks
    constexpr float Leap = 10;                                                     // the car was put elsewhere
    constexpr float Opposite = 20, Last = 5, Pavement = 6, Middle = 40, Back = 30; // metres that are forgiven
    constexpr float Warned = 8, WarnedBack = 15; // metres until the driver is warned, the second one in reverse
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    if (!roads || !car) return;
    const Vector3 position = car->Position(), moved = position - last;
    const float distance = glm::length(moved);
    if (distance < Look) return;
    last = position;
    if (distance > Leap) return void(place = Place::Right);

    const Place now = Find(*roads, position, moved / distance);
    if (std::exchange(place, now) != now) driven = 0, isWarned = isTold = false;
    driven += distance;
    const bool isBack = glm::dot(moved, car->Forward()) < 0;
    const float forgiven = isBack                   ? Back // out of a mistake
                           : now == Place::Pavement ? Pavement
                           : now == Place::Middle   ? Middle
                           : isAtJunction           ? Last
                                                    : Opposite;
    if (now == Place::Right || isTold) return;
    const auto notice = [](const char* key) { return Notice::Of(LocalisableText::CreateLocalised(key)); };
    const char* reason = now == Place::Pavement ? "Rules.Pavement" : isBack ? "Rules.Forward" : "Rules.WrongSide";
    if (driven < forgiven)
    {
        const bool isDue = now == Place::Opposite && !isAtJunction && driven >= (isBack ? WarnedBack : Warned);
        if (isDue && !std::exchange(isWarned, true)) judge::Warn(notice(isBack ? reason : "Rules.WrongSide.Early"));
        return;
    }
    isTold = true;
    judge::Blame(now == Place::Pavement ? judge::Rule::Pavement : judge::Rule::WrongSide, notice(reason));
}

SideOfRoad::Place SideOfRoad::Find(const city::RoadGraph& roads, Vector3 position, Vector3 way)
{
    constexpr float Margin = 0.6f; // metres over the middle line, and over the kerb
    constexpr float Along = 0.7f;  // else the car turns
    constexpr float NearLine = 8;  // metres from the junction
    constexpr float OwnLane = 20;  // metres to the side, at most
    const city::LanePlace nearest = roads.NearestLane(position, Vector3(0), OwnLane);
    if (!nearest) return Place::Right;
    const city::Lane& lane = roads.lanes[nearest.lane];
    if (lane.junction != city::None) return Place::Right;
    if (nearest.apart > lane.width / 2 + Margin) return IsOnPavement(roads, position) ? Place::Pavement : Place::Right;
    const bool isAtEdge = nearest.apart > lane.width / 2 - Margin;
    if (!isAtEdge && glm::dot(roads.WayOf(nearest), way) > -Along) return Place::Right;
    const city::LanePlace own = roads.NearestLane(position, way, OwnLane);
    if (isAtEdge) return IsOnDoubleLine(roads, position, own) ? Place::Middle : Place::Right;
    // Signs tell where a street leads one way only.
    if (!own || roads.lanes[own.lane].street != lane.street || glm::dot(roads.WayOf(own), way) < Along)
        return Place::Right;
    isAtJunction = nearest.distance < NearLine;
    return !isAtJunction && PassesSomebody(own) ? Place::Right : Place::Opposite;
}

// Where several lanes lead each way: smaller streets have no line that mustn't be driven on.
bool SideOfRoad::IsOnDoubleLine(const city::RoadGraph& roads, Vector3 position, const city::LanePlace& own)
{
    if (!own || roads.lanes[own.lane].left != city::None || roads.lanes[own.lane].right == city::None) return false;
    const Vector3 way = roads.WayOf(own);
    const city::LanePlace other = roads.NearestLane(position, -way, roads.lanes[own.lane].width);
    return other && glm::dot(roads.WayOf(other), way) < 0 && !PassesSomebody(own);
}

bool SideOfRoad::IsOnPavement(const city::RoadGraph& roads, Vector3 position)
{
    constexpr float HalfWidth = 2; // metres: with a part of the car
    return std::ranges::any_of(roads.footways, [&](const city::Footway& way) {
        return way.crossing == city::None && way.line.NearestTo(position).apart < HalfWidth;
    });
}

bool SideOfRoad::PassesSomebody(const city::LanePlace& own)
{
    constexpr float Before = 20, Behind = 10; // metres
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const auto isThere = [&](int lane, float at) {
        return lane == own.lane && at - own.distance > -Behind && at - own.distance < Before;
    };
    return drivers && (std::ranges::any_of(drivers->cars, [&](const auto& car) { return isThere(car.lane, car.at); }) ||
                       std::ranges::any_of(drivers->guests, [&](const traffic::Guest& guest) {
                           return guest.isThing && isThere(guest.place.lane, guest.place.distance);
                       }));
}

#include "rules/zones/side_of_road.h"

#include "city/city.h"
#include "engine/core/field_types.h"
#include "engine/core/math.h"
#include "rules/player_car.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/parking_goal.h"

SCENE_FIELDS(SideOfRoad)

void SideOfRoad::OnFixedStep()
{
    constexpr float Look = 0.5f; // metres between two looks
    constexpr float Leap = 10;   // the car was put elsewhere
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    if (!roads || !car) return;
    const Vector3 position = car->Position(), moved = position - last;
    const float distance = glm::length(moved);
    if (distance < Look) return;
    last = position;
    if (distance > Leap) return void(place = Place::Right);

    isBack = glm::dot(moved, car->Forward()) < 0; // out of a mistake
    const std::vector<WheelHit> offRoad = WheelsOffRoad(*roads);
    Place now = offRoad.size() > 1 ? Place::Pavement : Find(*roads, position, moved / distance);
    if (now == Place::Passing)
    {
        if (isWarned && place == Place::Opposite) return; // he should be back: his metres count on
        now = Place::Right;
    }
    constexpr float Recent = 15; // seconds
    const bool wasFindingBack =
        std::exchange(findsBack, now == Place::Pavement && (findsBack || judge::HasCrashed(Recent)));
    if (std::exchange(place, now) != now || findsBack != wasFindingBack) driven = 0, isWarned = isTold = false;
    constexpr float ComesIn = 8; // seconds, of a long car that turns
    if (now == Place::OneWay && judge::HasBroken(judge::Rule::NoEntry, ComesIn))
        isTold = true; // by the sign at its end
    if (now == Place::Right || isTold || (isBack && (findsBack || MayBackUp(*car)))) return;
    driven += distance;
    const bool isHalf = offRoad.size() < 4;
    const bool isPavement = now == Place::Pavement, isOneWay = now == Place::OneWay;
    const bool isAcross = isPavement && IsAcross(*roads, *car); // such as into a car park, beside its drive
    const int noticed = isHalf ? 6 : isAcross ? 2 : 4;          // before he is at the houses
    // Metres until the driver is warned, and until he is blamed.
    const auto [warned, forgiven] = isBack                 ? std::pair(isOneWay || now == Place::Opposite ? 15 : 30, 30)
                                    : findsBack            ? std::pair(12, 30)
                                    : isPavement           ? std::pair(noticed, isHalf || isAcross ? 12 : 4)
                                    : now == Place::Middle ? std::pair(isFaced ? 3 : 20, isFaced ? 10 : 40)
                                    : isOneWay             ? std::pair(25, 60) // no line tells him
                                                           : std::pair(isAtJunction ? 5 : 8, isAtJunction ? 5 : 20);
    const judge::Rule rule = isPavement            ? judge::Rule::Pavement
                             : isOneWay && !isBack ? judge::Rule::NoEntry
                                                   : judge::Rule::WrongSide;
    if (driven >= forgiven)
    {
        isTold = true;
        judge::Blame(rule, StillSo(isPavement ? IsOnGrass(offRoad) ? "Rules.Lawn" : "Rules.Pavement"
                                   : isBack   ? "Rules.Forward"
                                   : isOneWay ? "Rules.OneWay"
                                              : "Rules.WrongSide"));
    }
    else if (driven >= warned && !judge::IsMakingWay(rule) && !std::exchange(isWarned, true))
        judge::Warn(StillSo(isPavement ? "Rules.Pavement.Early"
                            : isBack   ? "Rules.Forward"
                            : isOneWay ? "Rules.OneWay"
                                       : "Rules.WrongSide.Early"));
}

// Until he is back on his half of the road, or drives forward again.
Notice SideOfRoad::StillSo(const char* key)
{
    return Notice::Of(key).While(this, [this, wasPavement = place == Place::Pavement, wasBack = isBack] {
        return place != Place::Right && (place == Place::Pavement) == wasPavement && (wasPavement || isBack == wasBack);
    });
}

bool SideOfRoad::MayBackUp(const Object& car)
{
    const auto level = LevelController::Instance();
    const auto* goal = level && level->currentParkingspot ? level->currentParkingspot->Get<ParkingGoal>() : nullptr;
    return goal && goal->MayBackUp(car);
}

bool SideOfRoad::IsAcross(const city::RoadGraph& roads, const Object& car)
{
    constexpr float Along = 0.7f;
    const city::LanePlace nearest = roads.NearestLane(car.Position());
    return nearest && std::abs(glm::dot(roads.WayOf(nearest), car.Forward())) < Along;
}

SideOfRoad::Place SideOfRoad::Find(const city::RoadGraph& roads, Vector3 position, Vector3 way)
{
    constexpr float Margin = 0.6f; // metres over the middle line
    constexpr float Along = 0.7f;  // else the car turns
    constexpr float NearLine = 8;  // metres from the junction
    constexpr float OwnLane = 20;  // metres to the side, at most
    constexpr float Beside = 10;   // metres: a lane that is farther belongs to another road
    const city::LanePlace nearest = roads.NearestLane(position, Vector3(0), OwnLane);
    if (!nearest) return Place::Right;
    const city::Lane& lane = roads.lanes[nearest.lane];
    if (lane.junction != city::None || nearest.apart > lane.width / 2 + Margin) return Place::Right;
    const bool isAtEdge = nearest.apart > lane.width / 2 - Margin;
    if (!isAtEdge && glm::dot(roads.WayOf(nearest), way) > -Along)
    {
        passing.reset();
        return Place::Right;
    }
    const city::LanePlace own = roads.NearestLane(position, way, OwnLane);
    if (isAtEdge && !IsOnMiddleLine(roads, position, own)) return Place::Right;
    if (isAtEdge) return Passes(own) ? Place::Passing : Place::Middle;
    if (own.lane == nearest.lane || own.apart > Beside) return Place::OneWay;
    if (!own || roads.lanes[own.lane].street != lane.street || glm::dot(roads.WayOf(own), way) < Along)
        return Place::Right;
    isAtJunction = nearest.distance < NearLine;
    constexpr float InMirror = 15, Longer = 2; // metres until he sees him there; seconds, as that one drives on, too
    if (const auto speed = Passes(own)) passing = position, comesBack = InMirror + *speed * Longer;
    const bool mayBeHere = !isAtJunction && passing && glm::distance(position, *passing) < comesBack;
    return mayBeHere ? Place::Passing : Place::Opposite;
}

// The double line between several lanes each way mustn't be touched. In smaller streets one may come near the middle.
bool SideOfRoad::IsOnMiddleLine(const city::RoadGraph& roads, Vector3 position, const city::LanePlace& own)
{
    constexpr float Near = 0.3f; // metres from the line to the middle of the car
    if (!own || roads.lanes[own.lane].left != city::None) return false;
    const Vector3 way = roads.WayOf(own);
    const float width = roads.lanes[own.lane].width;
    const city::LanePlace other = roads.NearestLane(position, -way, width);
    if (!other || glm::dot(roads.WayOf(other), way) > 0) return false;
    isFaced = IsComing(other);
    return roads.lanes[own.lane].right != city::None || own.apart > width / 2 - Near;
}

bool SideOfRoad::IsComing(const city::LanePlace& other)
{
    constexpr float Near = 15; // metres
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    return drivers && std::ranges::any_of(drivers->cars, [&](const traffic::Driver& car) {
               return car.lane == other.lane && car.speed > 1 && car.at < other.distance &&
                      car.at > other.distance - Near;
           });
}

// On a kerb, a verge, a pavement or a lawn; not in a bay, nor on what was built there for cars.
std::vector<WheelHit> SideOfRoad::WheelsOffRoad(const city::RoadGraph& roads)
{
    constexpr float Kerb = 0.07f; // metres up: half of one
    constexpr float Beside = 20;  // metres from a lane: what is farther belongs to no street
    std::vector<WheelHit> hits;
    for (const auto& wheel : LevelController::Instance()->myCar->wheels)
    {
        WheelHit hit;
        if (!wheel.collider || !wheel.collider->GetGroundHit(hit) || !hit.collider) continue;
        const city::LanePlace lane = roads.NearestLane(hit.point, Vector3(0), Beside);
        if (lane && hit.point.y > roads.PositionOf(lane).y + Kerb &&
            city::City::IsForWalks(hit.collider->Owner(), hit.point))
            hits.push_back(hit);
    }
    return hits;
}

// And on no pavement.
bool SideOfRoad::IsOnGrass(const std::vector<WheelHit>& offRoad)
{
    return std::ranges::all_of(offRoad, [](const WheelHit& hit) {
        return hit.collider->Owner().HasTag("grass") ? city::City::IsGreen(hit.point) : city::City::IsVerge(hit.point);
    });
}

// How fast somebody in the own lane is: metres per second. Whoever backs up overtakes nobody: it is the lane beside him.
std::optional<float> SideOfRoad::Passes(const city::LanePlace& own) const
{
    constexpr float Before = 20, Behind = 10; // metres
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    std::optional<float> fastest;
    const auto look = [&](int lane, float at, float speed) {
        if (lane == own.lane && at - own.distance > -Behind && at - own.distance < Before)
            fastest = std::max(fastest.value_or(0), speed);
    };
    if (!drivers || isBack) return {};
    for (const traffic::Driver& car : drivers->cars) look(car.lane, car.at, car.speed);
    for (const traffic::Guest& guest : drivers->guests)
        if (guest.isThing) look(guest.place.lane, guest.place.distance, guest.speed);
    return fastest;
}

#include "play/level/spot_ahead.h"

#include "city/road_graph.h"
#include "core/state/settings.h"
#include "engine/core/time.h"
#include "rules/goals/main_parker.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

constexpr float Early = 80; // metres: five seconds at 50

// Metres of road straight on, from place to place; endless where the way turns, or others have to be minded first.
float StraightOn(const city::RoadGraph& roads, const city::LanePlace& from, const city::LanePlace& to)
{
    constexpr float Far = std::numeric_limits<float>::infinity();
    if (glm::distance(roads.PositionOf(from), roads.PositionOf(to)) > Early) return Far; // without a search
    const auto way = roads.FindRoute(from, to);
    const auto turns = [&](int lane) { return roads.lanes[lane].turn != city::Turn::Straight; };
    const auto givesWay = [&](int lane) {
        const city::Rule rule = roads.lanes[lane].rule;
        return lane != to.lane && (rule == city::Rule::Yield || rule == city::Rule::Stop);
    };
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const auto hasStripes = [&](int lane) {
        return std::ranges::any_of(drivers->facts.crossings[lane], [&](const traffic::CrossingAhead& ahead) {
            const float at = ahead.stripes.to;
            return roads.crossings[ahead.crossing].hasStripes && (lane != from.lane || at > from.distance) &&
                   (lane != to.lane || at < to.distance);
        });
    };
    const bool isPlain = way && std::ranges::none_of(way->lanes, turns) && std::ranges::none_of(way->lanes, givesWay) &&
                         (!drivers || std::ranges::none_of(way->lanes, hasStripes));
    return isPlain ? way->length : Far;
}

}

void SpotAhead::Drive(const LevelController& level)
{
    constexpr double Pause = 0.25; // seconds
    if (time::Now() - looked < Pause) return;
    looked = time::Now();
    Tell(level);
}

bool SpotAhead::Tell(const LevelController& level)
{
    constexpr float Moment = 2; // seconds, in which the driver hears what was wrong
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads || !level.myCar) return false;
    const Object& car = level.myCar->Owner();
    city::LanePlace place = roads->NearestLane(car.Position(), car.Forward());
    float way = 0;
    for (const Object* object : level.GoalsAhead())
    {
        auto& goal = *object->Get<MainParker>();
        const bool isSpot = !goal._checkpoint && goal.eitherWay;
        if (isSpot && told == goal.myParkingNumber) return true;
        const city::LanePlace next =
            roads->NearestLane(object->Position(), goal._checkpoint ? object->Forward() : object->Right());
        if (!place || !next || (way += StraightOn(*roads, place, next)) > Early) return false;
        place = next;
        if (goal.IsDrivenThrough() && IsPlain(goal.NotificationMessage)) continue;
        const auto hud = DrivingHud::Instance();
        if (!isSpot || !hud || judge::HasErred(Moment)) return false;
        told = goal.myParkingNumber;
        const Vector3 right = glm::cross(Up, roads->WayOf(next));
        const bool isRight = glm::dot(object->Position() - roads->PositionOf(next), right) > 0;
        // Happy, so that it waits until a praise is read.
        const Notice notice = Notice::Of(isRight ? "Goal.SpotRight" : "Goal.SpotLeft");
        hud->ShowNotificationPanel(Mood::Happy, notice.While(&goal, [spot = &goal] { return spot->IsEnabled(); }));
        return true;
    }
    return false;
}

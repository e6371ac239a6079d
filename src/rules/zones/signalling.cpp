#include "rules/zones/signalling.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(Signalling)

namespace
{

// A street that leads back to its own beginning.
bool IsRoundabout(const city::RoadGraph& roads, int lane)
{
    constexpr int MostArms = 8;
    const int street = roads.lanes[lane].street;
    int at = lane;
    for (int i = 0; i < MostArms; ++i)
    {
        const std::vector<int>& ways = roads.lanes[at].next;
        const auto next = [&](int way) { return roads.lanes[way].next[0]; };
        const auto on = std::ranges::find_if(
            ways, [&](int way) { return !roads.lanes[way].next.empty() && roads.lanes[next(way)].street == street; });
        if (on == ways.end()) return false;
        at = next(*on);
        if (at == lane) return true;
    }
    return false;
}

}

bool Signalling::EntersRoundabout(const Object& car)
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const city::LanePlace place = roads ? roads->NearestLane(car.Position(), car.Forward()) : city::LanePlace();
    if (!place) return false;
    const std::vector<city::Lane>& lanes = roads->lanes;
    const std::vector<int>& before = lanes[place.lane].before;
    const int from = lanes[place.lane].junction == city::None || before.empty() ? place.lane : before[0];
    return !IsRoundabout(*roads, from) && std::ranges::any_of(lanes[from].next, [&](int way) {
        return !lanes[way].next.empty() && IsRoundabout(*roads, lanes[way].next[0]);
    });
}

void Signalling::OnFixedStep()
{
    constexpr float Near = 20;        // metres before a junction
    constexpr float In = 2, Out = 25; // metres behind it, where the car has come out of it
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    if (!roads || !car) return;
    const city::LanePlace place = roads->NearestLane(car->Position(), car->Forward());
    if (!place) return;
    const city::Lane& lane = roads->lanes[place.lane];
    const float length = lane.line.Length();
    const bool isOnStreet = lane.junction == city::None;
    if (isOnStreet && isCrossing && place.distance > Out) isCrossing = left = right = false; // it came back another way
    if (isOnStreet && !isCrossing && length - place.distance > Near) left = right = false;
    const VehicleControl& blinkers = *LevelController::Instance()->myCar;
    const bool isBehindIt = isOnStreet && isCrossing; // there the signal is for the next one
    left |= blinkers.isLeftBlinkerOn && !isBehindIt;
    right |= blinkers.isRightBlinkerOn && !isBehindIt;
    if (!isOnStreet)
        isCrossing = true;
    else if (!isCrossing || (place.distance > In && place.distance < Out && place.apart < lane.width / 2 &&
                             glm::dot(roads->WayOf(place), car->Forward()) > 0.8f))
    {
        if (std::exchange(isCrossing, false) && from != city::None && from != place.lane) Judge(*roads, place.lane);
        from = place.lane;
    }
}

void Signalling::Judge(const city::RoadGraph& roads, int to) const
{
    constexpr double Ago = 4; // seconds
    const city::Lane &before = roads.lanes[from], &after = roads.lanes[to];
    const auto leadsThere = [&](int way) {
        return std::ranges::any_of(roads.lanes[way].next, [&](int lane) {
            return lane == to || roads.lanes[lane].left == to || roads.lanes[lane].right == to;
        });
    };
    const auto way = std::ranges::find_if(before.next, leadsThere);
    if (way == before.next.end() || before.street == after.street || IsRoundabout(roads, to)) return;
    const city::Turn turn = roads.lanes[*way].turn;
    const bool isMissing = (turn == city::Turn::Left && !left) || (turn == city::Turn::Right && !right);
    if (isMissing && !drive::IsFree() && time::Now() - judgedAt > Ago)
        judge::Blame(judge::Rule::Blinkers, Notice::Of("Rules.Blinkers.Missing"), nullptr,
                     AdviceFor(true, left || right));
}

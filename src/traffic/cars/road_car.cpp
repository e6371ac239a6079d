#include "traffic/cars/road_car.h"

SCENE_FIELDS(RoadCar, waypointsContainer, topSpeed, hurry, power, begins, isUrgent, isBus)

void RoadCar::Hold(Component& cause)
{
    if (std::ranges::find(causes, &cause, &Ref<Component>::Get) == causes.end()) causes.emplace_back(cause);
}

void RoadCar::Release(const Component& cause)
{
    std::erase_if(causes, [&](const Ref<Component>& each) { return each.Get() == &cause; });
}

bool RoadCar::IsHeld() const
{
    return !IsRunning() ||
           std::ranges::any_of(causes, [](const Ref<Component>& each) { return each && each->IsRunning(); });
}

const traffic::Driver* RoadCar::Driver() const
{
    return number != city::None && drivers == CityDrivers::Get().Drivers() ? &drivers->cars[number] : nullptr;
}

int RoadCar::Waypoints() const
{
    return waypointsContainer ? static_cast<int>(waypointsContainer->Owner().Children().size()) : 0;
}

void RoadCar::OnFixedStep()
{
    if (CityDrivers::Get().Drivers() != drivers)
    {
        drivers = CityDrivers::Get().Drivers();
        number = city::None;
    }
    if (!drivers) return;
    if (number == city::None) StartAt(drivers->facts.roads.NearestLane(Owner().Position(), Owner().Forward()), passed);
    if (number == city::None) return; // another car stands there
    traffic::Orders& orders = drivers->OrdersFor(number);
    std::erase(causes, nullptr);
    orders.isHeld = IsHeld();
    orders.topSpeed = topSpeed > 0 ? topSpeed : std::numeric_limits<float>::infinity();
    if (hurry > 0) orders.hurry = hurry;
    orders.isUrgent = isUrgent;
    orders.isBus = isBus;
    CountWaypoints();
}

void RoadCar::StartAt(const city::LanePlace& place, int waypoint)
{
    if (!drivers || !place) return;
    Leave();
    passed = waypoint;
    traffic::CarForm form = CityDrivers::FormOf(Owner());
    form.power = power;
    // Not into the middle of a junction, nor over its edge.
    const city::RoadGraph& roads = drivers->facts.roads;
    city::LanePlace start = place;
    if (roads.lanes[start.lane].junction != city::None) start = {roads.lanes[start.lane].next[0], 0};
    const float half = form.length / 2 + 0.1f;
    start.distance = std::clamp(start.distance, half, std::max(drivers->facts.Length(start.lane) - half, half));
    number = drivers->Add(form, start, begins);
    if (number == city::None) return;
    if (isBus && !drivers->IsLetOut(drivers->cars[number])) return Leave(); // and asks again
    if (isBus) // it has halted there, maybe beside the lane, and pulls out
        drivers->StartAtStop(number, roads.lanes[start.lane].line.NearestTo(Owner().Position()).right);
    drivers->SetRoute(number, FindRoute(roads, start));
    CityDrivers::Get().Attach(number, Owner(), true);
}

std::vector<int> RoadCar::FindRoute(const city::RoadGraph& roads, const city::LanePlace& from) const
{
    std::vector<int> lanes;
    city::LanePlace last = from;
    for (int i = passed; i < Waypoints(); ++i)
    {
        const auto& points = waypointsContainer->Owner().Children();
        const bool isTurned = points[i]->LocalAngles() != Vector3(0); // says itself which way the lane leads
        const Vector3 way = isTurned ? points[i]->Forward()
                            : i > 0  ? points[i]->Position() - points[i - 1]->Position()
                                     : Vector3(0);
        const city::LanePlace next = roads.NearestLane(points[i]->Position(), way);
        const auto part = roads.FindRoute(last, next);
        if (!part) break;
        lanes.insert(lanes.end(), part->lanes.begin() + (lanes.empty() ? 0 : 1), part->lanes.end());
        last = next;
    }
    return lanes;
}

void RoadCar::CountWaypoints()
{
    constexpr float Near = 8; // metres
    if (passed >= Waypoints()) return;
    const Vector3 point = waypointsContainer->Owner().Children()[passed]->Position();
    if (glm::distance(city::Flat(point), city::Flat(Owner().Position())) < Near) ++passed;
}

void RoadCar::OnDisable()
{
    if (!Owner().IsActive()) return Leave(); // no car waits behind what can't be seen
    if (Driver()) drivers->OrdersFor(number).isHeld = true;
}

void RoadCar::OnDestroy() { Leave(); }

void RoadCar::Leave()
{
    if (Driver()) CityDrivers::Get().Remove(number);
    number = city::None;
}

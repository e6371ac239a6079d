#include "traffic/driving/view.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

// ---- Where cars are

// On the driver's way, so many metres before the middle of the car.
Vector3 View::PointOf(const Driver& driver, float ahead) const
{
    float at = driver.at + ahead, right = driver.pulled + driver.bow.At(at);
    int lane = driver.lane;
    for (int past : driver.past)
        if (at < 0 && past != None) at += facts.Length(lane = past);
    for (int next : driver.next)
    {
        if (at <= facts.Length(lane) || next == None) break;
        at -= facts.Length(lane);
        lane = next;
    }
    const Vector3 point = LaneOf(lane).line.At(at);
    if (driver.IsChanging() && lane == driver.lane)
    {
        const float share = engine::InverseLerp(driver.changeFrom, driver.changeTo, at);
        right += driver.aside * (1 - Smooth(share));
    }
    return right == 0 ? point : point + RightOf(LaneOf(lane).line.WayAt(at)) * right;
}

// So many metres further on: around something, it comes back from the edge.
float View::PulledAfter(const Driver& driver, float ahead)
{
    const bool comesBack = driver.bow.IsThere() && !driver.isUrgent && ahead > 0;
    return comesBack ? engine::MoveToward(driver.pulled, 0, Aslant * ahead) : driver.pulled;
}

View::Place View::PlaceOf(int number, float share) const
{
    return PlaceOf(cars[number], -cars[number].moved * (1 - share));
}

View::Place View::PlaceOf(const Driver& driver, float since) const
{
    const float axle = driver.form.Steered();
    const Vector3 front = PointOf(driver, since + axle), back = PointOf(driver, since - axle);
    const Vector3 ahead = PointOf(driver, since + axle + 1);
    constexpr float Slides = 0.15f, Most = 7; // seconds per metre; degrees that the tail is off the way
    const float steer = engine::SignedAngle(front - back, ahead - front, engine::Up);
    const float slide = engine::Clamp(steer * (1 - state.grip) * driver.speed * Slides, -Most, Most);
    Vector3 middle = (front + back) / 2.0f;
    if (const float comesBack = PulledAfter(driver, since) - driver.pulled; comesBack != 0)
        middle += RightOf(engine::Normalized(front - back)) * comesBack;
    return {middle, engine::LookRotation(front - back) * engine::AngleAxis(slide, engine::Up), steer};
}

float Bow::At(float distance) const
{
    if (!IsThere() || distance <= start || distance >= end) return 0;
    return right * Smooth(std::min(engine::InverseLerp(start, from, distance), engine::InverseLerp(end, to, distance)));
}

Guest View::AsGuest(int car) const
{
    const Place place = PlaceOf(car);
    return {.position = place.position, .way = place.rotation * engine::Forward, .form = cars[car].form};
}

// ---- Whether they meet

// Their rectangles, seen from above.
bool View::Touches(const Guest& guest, const Place& place, const CarForm& form, float margin)
{
    const float moves = guest.speed * 0.3f; // metres to the middle of where it soon will be
    const Vector3 apart = place.position - guest.position - guest.way * moves;
    if (std::abs(apart.y) > 3) return false;
    const Vector3 way = place.rotation * engine::Forward;
    const std::pair<Vector3, float> sides[] = {{guest.way, guest.form.length / 2 + moves},
                                               {RightOf(guest.way), guest.form.width / 2},
                                               {way, form.length / 2},
                                               {RightOf(way), form.width / 2}};
    return std::ranges::all_of(sides, [&](const auto& axis) {
        float reach = margin;
        for (const auto& [side, half] : sides) reach += half * std::abs(glm::dot(axis.first, side));
        return std::abs(glm::dot(apart, axis.first)) < reach;
    });
}

bool View::GetsPast(Driver driver, const Bow& bow, const Guest& guest) const
{
    driver.bow = bow;
    return GetsPast(driver, bow.end, guest);
}

// On its way, until its tail is so far along its lane.
bool View::GetsPast(Driver driver, float until, const Guest& guest) const
{
    constexpr float Step = 0.4f; // metres
    if (glm::distance(PointOf(driver, 0), guest.position) > until - driver.at + 8) return true;
    const float near = driver.form.length + guest.form.length;
    for (; driver.at < until + driver.form.length / 2; driver.at += Step, driver.pulled = PulledAfter(driver, Step))
        if (glm::distance(PointOf(driver, 0), guest.position) < near &&
            Touches(guest, PlaceOf(driver, 0), driver.form, Close))
            return false;
    return true;
}

bool View::IsWithin(const Guest& closure, Vector3 nose, const CarForm& form)
{
    const Vector3 to = nose - closure.position;
    return std::abs(glm::dot(to, closure.way)) < closure.form.length / 2 + 0.3f &&
           std::abs(glm::dot(to, RightOf(closure.way))) < (closure.form.width + form.width) / 2 && std::abs(to.y) < 3;
}

float View::HalfAlong(const Guest& guest, Vector3 way)
{
    return (std::abs(glm::dot(guest.way, way)) * guest.form.length +
            std::abs(glm::dot(guest.way, RightOf(way))) * guest.form.width) /
           2;
}

bool View::LeavesNoRoom(const Guest& guest, const CarForm& form) const
{
    const float reach = HalfAlong(guest, RightOf(facts.roads.WayOf(guest.place)));
    return guest.place.apart - reach < form.width / 2 + Margin;
}

// ---- What stands and lies there

const Guest* View::Player() const
{
    const auto player = std::ranges::find(guests, false, &Guest::isThing);
    return player == guests.end() ? nullptr : &*player;
}

bool View::IsClosedTo(const Driver& driver, int lane, float at) const
{
    return !driver.isBus && !driver.isUrgent && std::ranges::any_of(state.busLanes, [&](const ReservedLane& one) {
        return one.lane == lane && at < one.until;
    });
}

bool View::HasPeople(const CrossingAhead& ahead) const
{
    return state.crossings && (*state.crossings)[ahead.crossing].HasPeople(ahead.metres.from, ahead.metres.to);
}

// Whether a car stands on a way through a junction, or right behind it.
bool View::IsShut(int way, const CarForm& form) const
{
    constexpr float Beside = 2.2f, Behind = 15; // metres
    const Lane& lane = LaneOf(way);
    return std::ranges::any_of(guests, [&](const Guest& guest) {
        if (!guest.isInTheWay) return false;
        if (!lane.next.empty() && guest.place.lane == lane.next[0])
            return guest.place.distance < Behind && LeavesNoRoom(guest, form);
        const auto near = lane.line.NearestTo(guest.position);
        return near.apart < Beside && std::abs(lane.line.At(near.distance).y - guest.position.y) < 3;
    });
}

bool View::IsRed(int way) const
{
    const Lane& lane = LaneOf(way);
    return LaneOf(lane.before[0]).rule == Rule::Lights &&
           facts.roads.SignalAt(lane.junction, lane.signal, time) != Signal::Green;
}

// A player who stands at the end of the lane sets off soon after it, and nobody has missed the green yet.
bool View::TurnsGreen(int lane, double from, double until) const
{
    if (LaneOf(lane).rule != Rule::Lights) return false;
    const Lane& way = LaneOf(LaneOf(lane).next[0]);
    const auto isGreen = [&](double when) {
        return facts.roads.SignalAt(way.junction, way.signal, when) == Signal::Green;
    };
    return !isGreen(from) && isGreen(until);
}

// ---- Ways

bool View::IsBesideRoute(const Driver& driver, int lane) const
{
    const auto isOn = [&](int other) { return other != None && std::ranges::count(driver.route, other); };
    return isOn(LaneOf(lane).left) || isOn(LaneOf(lane).right);
}

// To where its route goes on: -1 to the left, 1 to the right; 0: it needn't, or can't.
int8_t View::SideOfRoute(const Driver& driver) const
{
    if (driver.route.empty()) return 0;
    const auto leadsOn = [&](int lane) {
        if (driver.route.back() == lane) return true;
        if (LaneOf(lane).left == driver.route.back() || LaneOf(lane).right == driver.route.back()) return false;
        return std::ranges::any_of(LaneOf(lane).next, [&](int way) {
            return std::ranges::count(driver.route, way) ||
                   (!LaneOf(way).next.empty() && IsBesideRoute(driver, LaneOf(way).next[0]));
        });
    };
    const Lane& lane = LaneOf(driver.lane);
    if (leadsOn(driver.lane)) return 0;
    for (const auto& [beside, side] : {std::pair(lane.left, -1), std::pair(lane.right, 1)})
        if (beside != None && leadsOn(beside) && !IsClosedTo(driver, beside, driver.at))
            return static_cast<int8_t>(side);
    return 0;
}

// ---- How they slow down

// So that the car stands there. Begins late enough to brake firmly, and rolls where it isn't worth to speed up.
float View::StopAt(const Driver& driver, float distance)
{
    if (distance < 0.1f) return -Hardest;
    const float needed = driver.speed * driver.speed / (2 * distance);
    if (needed > Braking * 0.8f) return -needed * 1.05f;
    const float soon = driver.speed * driver.speed / (2 * Braking * 0.8f) + driver.speed + 0.8f;
    return distance < soon ? 0 : Never;
}

// Keeps a distance that grows with the speed, and with how much slower the other one is.
float View::Follow(const Driver& driver, float gap, float speed)
{
    constexpr float Headway = 1.2f; // seconds behind it
    const float closing = driver.speed * (driver.speed - speed) / (2 * std::sqrt(driver.form.power * Braking));
    const float wanted = Space + std::max(driver.speed * Headway + closing, 0.0f);
    const float share = wanted / std::max(gap, 0.1f);
    return driver.form.power * (1 - share * share);
}

void View::StayBehind(const Driver& driver, float gap, float speed, Wish& wish)
{
    wish.room = std::min(wish.room, gap);
    wish.Heed(Follow(driver, gap, speed), Reason::Front);
}

}

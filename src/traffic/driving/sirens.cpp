#include "traffic/driving/sirens.h"

#include <algorithm>

using namespace city;

namespace traffic
{

// Tells the cars ahead, and those that come towards it while it needs a part of their lane, to get past the player.
void Sirens::ClearTheWay(const Driver& urgent)
{
    constexpr float Past = 10, Beside = 5, Heard = 70; // metres
    // At the edge they may be stuck, behind a parked car, say: while it stands for long, those ahead drive on.
    constexpr float Patience = 8; // seconds
    const float until = urgent.stood > Patience ? Beside : Heard;
    const auto tell = [&](int other, float ahead) {
        if (!cars[other].isUrgent && ahead > -Past && ahead < until) Own(other).makesWay = 2;
    };
    for (const auto [lane, before, start] : Ahead(urgent, until))
        for (int other = lane == urgent.lane ? urgent.ahead : lanes[lane].last; other != None;
             other = cars[other].ahead)
            tell(other, start + cars[other].at);
    if (!WayPastPlayer(urgent)) return;
    const LanePlace& player = Player()->place;
    const float toPlayer = ToPlayer(urgent);
    const int opposite = Opposite(player.lane);
    for (int other = opposite == None ? None : lanes[opposite].last; other != None; other = cars[other].ahead)
        tell(other, toPlayer + facts.PlaceBeside(opposite, cars[other].at, player.lane) - player.distance);
}

// To the edge of the street, slowly.
void Sirens::PullAside(int number, float& limit)
{
    const Driver& driver = cars[number];
    Own(number).makesWay = std::max(driver.makesWay - Tick, 0.0f);
    if (driver.isUrgent) return ComeThrough(number, limit);
    if (LaneOf(driver.lane).junction != None) return;
    // Around something it has no room on that side.
    const bool makesWay = driver.makesWay > 0 && !driver.IsChanging() && !driver.bow.IsThere();
    if (makesWay) limit = std::min(limit, 3.0f);
    const float goal = makesWay ? RoomAtEdge(driver) : 0;
    // Where a siren is turned off beside others, they get apart first.
    const auto isThere = [&](int other) {
        constexpr float Apart = 1; // metre
        if (other == None) return false;
        const Driver& its = cars[other];
        return std::abs(its.at - driver.at) < (its.form.length + driver.form.length) / 2 + Apart &&
               (its.pulled - driver.pulled) * (goal - driver.pulled) > 0;
    };
    if (!isThere(driver.ahead) && !isThere(driver.behind)) Pull(number, goal);
}

// The urgent one keeps to the middle of the street, beside those that have made way.
void Sirens::ComeThrough(int number, float& limit)
{
    const Driver& driver = cars[number];
    auto pastPlayer = WayPastPlayer(driver);
    if (pastPlayer) limit = std::min(limit, Player()->speed + 5);
    const auto isBeside = [&](int other) {
        constexpr float Apart = 2; // metres
        return other != None &&
               std::abs(driver.at - cars[other].at) < (driver.form.length + cars[other].form.length) / 2 + Apart;
    };
    if (LaneOf(driver.lane).junction != None) // where it first gets past those that wait for it, or drive on beside it
    {
        const bool isPast = driver.at > driver.form.length && !isBeside(driver.ahead) && !isBeside(driver.behind);
        if (pastPlayer || isPast) Pull(number, pastPlayer.value_or(0));
        return;
    }
    if (pastPlayer && Player()->place.lane != driver.lane) pastPlayer.reset(); // others come out of that junction
    const Driver* ahead = driver.ahead == None ? nullptr : &cars[driver.ahead];
    const Driver* behind = driver.behind == None ? nullptr : &cars[driver.behind];
    const bool passes = ahead && ahead->makesWay > 0 && ahead->at - driver.at < 40;
    if (passes || isBeside(driver.behind) || pastPlayer) Own(number).makesWay = 1;
    if (passes) limit = std::min(limit, 8.0f);
    float goal = driver.makesWay > 0 ? std::min(pastPlayer.value_or(0), -Aside) : 0;
    if (passes) goal = std::min(goal, WayPast(driver, *ahead));
    if (isBeside(driver.behind)) goal = std::min(goal, WayPast(driver, *behind));
    if (driver.bow.IsThere()) goal = std::max(goal, driver.pulled); // around something it is far enough to the left
    Pull(number, goal);
}

void Sirens::Pull(int number, float goal)
{
    const Driver& driver = cars[number];
    if (driver.isUrgent && goal > driver.pulled && !MayComeBack(driver, goal)) return;
    Own(number).pulled = engine::MoveToward(driver.pulled, goal, driver.speed * Aslant * Tick);
}

// Not into the player's car beside it, nor while that is still on its way into the lane on the right.
bool Sirens::MayComeBack(Driver driver, float pulled) const
{
    driver.pulled = pulled;
    const Guest* player = Player();
    if (!player) return true;
    const bool comesOver = player->place.lane == LaneOf(driver.lane).right;
    return GetsPast(driver, driver.at + (comesOver ? Sight : 0), *player);
}

float Sirens::RoomAtEdge(const Driver& driver) const
{
    constexpr float Gutter = 0.15f; // metres beside the lane: behind the kerb people wait, and a bus is wide
    return std::min(Aside, (LaneOf(driver.lane).width - driver.form.width) / 2 + Gutter);
}

// Metres to the right of its way, below 0 to the left, past one that has pulled to the edge.
float Sirens::WayPast(const Driver& driver, const Driver& other) const
{
    constexpr float Between = 0.3f; // metres
    return RoomAtEdge(other) - (other.form.width + driver.form.width) / 2 - Between;
}

// Metres along its way, from its middle to that of the player's car.
float Sirens::ToPlayer(const Driver& driver) const
{
    const LanePlace& player = Player()->place;
    for (const auto [lane, before, start] : Ahead(driver, Sight))
        if (lane == player.lane) return start + player.distance + driver.form.length / 2;
    return Never;
}

bool Sirens::GetsPastPlayer(const Driver& driver, int lane) const
{
    return driver.isUrgent && Player() && Player()->place.lane == lane && WayPastPlayer(driver);
}

// Past the player's car just ahead: how many metres it drives to the right of its way for that, below 0 to the left. None: that car
// hasn't made way, or there is no room beside it.
std::optional<float> Sirens::WayPastPlayer(const Driver& driver) const
{
    constexpr float Behind = 9, Wide = 0.8f, Narrow = 0.3f; // metres
    constexpr float FarAside = 2, Near = 50;                // metres: he may come back to the middle; others are faster
    const Guest* player = Player();
    if (!player || !player->hasMadeWay) return {};
    const float ahead = ToPlayer(driver);
    if (ahead > Sight || ahead < -Behind) return {};
    const Vector3 right = RightOf(facts.roads.WayOf(player->place));
    const float side = glm::dot(player->position - facts.roads.PositionOf(player->place), right) -
                       HalfAlong(*player, right) - driver.form.width / 2; // he may stand at an angle
    // Beside him it stays where it is.
    if (ahead < (driver.form.length + player->form.length) / 2) return std::min(driver.pulled, side - Narrow);
    const int own = player->place.lane, beside = facts.Beside(own, true).lane;
    Driver past = driver;
    const auto isInTheWay = [&](int other) {
        const Driver& its = cars[other];
        if (LaneOf(own).left == None)
            return its.speed == 0 && !GetsPast(past, driver.at + ahead + Behind, AsGuest(other));
        // The same way, they drive on beside it.
        return std::abs(facts.PlaceBeside(beside, its.at, own) - player->place.distance) < Near &&
               -past.pulled > LaneOf(beside).width - (its.form.width + driver.form.width) / 2;
    };
    for (const float pulled : {std::min(side - Wide, -FarAside), side - Narrow})
    {
        past.pulled = pulled;
        int other = beside == None ? None : lanes[beside].last;
        while (other != None && !isInTheWay(other)) other = cars[other].ahead;
        if (other == None) return pulled;
    }
    if (LaneOf(own).left != None) return side - Narrow; // those beside it drive on
    return {};
}

}

#include "traffic/driving/sirens.h"

#include <algorithm>

using namespace city;

namespace traffic
{

// Tells the cars ahead, and those that come towards it while it needs a part of their lane, to get past the player.
void Sirens::ClearTheWay(const Driver& urgent)
{
    constexpr float Heard = 70; // metres
    const auto tell = [&](int other, float ahead) {
        if (!cars[other].isUrgent && ahead < Heard) Own(other).makesWay = 2;
    };
    for (const auto [lane, before, start] : Ahead(urgent, Heard))
        for (int other = lane == urgent.lane ? urgent.ahead : lanes[lane].last; other != None;
             other = cars[other].ahead)
            tell(other, start + cars[other].at);
    const int opposite = Opposite(urgent.lane);
    if (opposite == None || !WayPastPlayer(urgent)) return;
    for (int other = lanes[opposite].last; other != None; other = cars[other].ahead)
        tell(other, std::abs(facts.PlaceBeside(opposite, cars[other].at, urgent.lane) - urgent.at));
}

// To the edge of the street, slowly. The urgent one keeps to its middle.
void Sirens::PullAside(int number, float& limit)
{
    const Driver& driver = cars[number];
    MakingWay& own = Own(number);
    constexpr float Aside = 1.2f; // metres
    own.makesWay = std::max(own.makesWay - Tick, 0.0f);
    if (LaneOf(driver.lane).junction != None) // where it first gets past those that wait for it
    {
        if (driver.isUrgent && driver.at > driver.form.length)
            own.pulled = engine::MoveToward(own.pulled, 0, driver.speed * 0.3f * Tick);
        return;
    }
    // Around something it has no room on that side.
    const bool makesWay = !driver.isUrgent && driver.makesWay > 0 && !driver.IsChanging() && !driver.bow.IsThere();
    if (makesWay) limit = std::min(limit, 3.0f);
    const bool passes = driver.isUrgent && driver.ahead != None && cars[driver.ahead].makesWay > 0 &&
                        cars[driver.ahead].at - driver.at < 40;
    const bool isBeside =
        driver.isUrgent && driver.behind != None &&
        driver.at - cars[driver.behind].at < (driver.form.length + cars[driver.behind].form.length) / 2 + 2;
    const auto pastPlayer = driver.isUrgent ? WayPastPlayer(driver) : std::nullopt;
    if (passes || isBeside || pastPlayer) own.makesWay = 1;
    if (passes) limit = std::min(limit, 8.0f);
    if (pastPlayer) limit = std::min(limit, Player()->speed + 5);
    const float past = std::min(pastPlayer.value_or(0), -Aside);
    constexpr float Gutter = 0.15f; // metres beside the lane: behind the kerb people wait, and a bus is wide
    const float room = (LaneOf(driver.lane).width - driver.form.width) / 2 + Gutter;
    const float goal = driver.isUrgent ? (driver.makesWay > 0 ? past : 0) : makesWay ? std::min(Aside, room) : 0;
    own.pulled = engine::MoveToward(own.pulled, goal, driver.speed * 0.3f * Tick);
}

// Past the player's car just ahead: how many metres it drives to the right of its way for that, below 0 to the left. None: that car
// hasn't made way, or somebody stands in the lane beside it.
std::optional<float> Sirens::WayPastPlayer(const Driver& driver) const
{
    constexpr float Ahead = 40, Behind = 9, Between[] = {0.8f, 0.3f}; // metres
    const Guest* player = Player();
    if (!player || player->place.lane != driver.lane || !player->hasMadeWay) return {};
    const float ahead = player->place.distance - driver.at;
    if (ahead > Ahead || ahead < -Behind) return {};
    const Vector3 right = RightOf(facts.roads.WayOf(player->place));
    const float side = glm::dot(player->position - facts.roads.PositionOf(player->place), right) -
                       HalfAlong(*player, right) - driver.form.width / 2; // he may stand at an angle
    const int opposite = Opposite(driver.lane);
    if (ahead < (driver.form.length + player->form.length) / 2) // beside him it stays where it is
        return std::min(driver.pulled, side - Between[1]);
    Driver past = driver;
    for (const float between : Between)
    {
        past.pulled = side - between;
        const auto stands = [&](int other) {
            return cars[other].speed == 0 && !GetsPast(past, player->place.distance + Behind, AsGuest(other));
        };
        int other = opposite == None ? None : lanes[opposite].last;
        while (other != None && !stands(other)) other = cars[other].ahead;
        if (other == None) return past.pulled;
    }
    return {};
}

}

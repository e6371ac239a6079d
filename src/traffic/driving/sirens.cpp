#include "traffic/driving/sirens.h"

#include <algorithm>

using namespace city;

namespace traffic
{

// Tells the cars ahead.
void Sirens::ClearTheWay(const Driver& urgent)
{
    constexpr float Heard = 70; // metres
    for (const auto [lane, before, start] : Ahead(urgent, Heard))
        for (int other = lane == urgent.lane ? urgent.ahead : lanes[lane].last; other != None;
             other = cars[other].ahead)
            if (!cars[other].isUrgent && start + cars[other].at < Heard) Own(other).makesWay = 2;
}

// To the edge of the street, slowly. The urgent one keeps to its middle.
void Sirens::PullAside(int number, float& limit)
{
    const Driver& driver = cars[number];
    MakingWay& own = Own(number);
    constexpr float Aside = 1.2f, FarAside = 2; // metres; the player keeps less exactly to the edge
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
    const Guest* player = driver.isUrgent ? PlayerAtEdge(driver) : nullptr;
    if (passes || isBeside || player) own.makesWay = 1;
    if (passes) limit = std::min(limit, 8.0f);
    if (player) limit = std::min(limit, player->speed + 5);
    const float past = player ? -FarAside : -Aside;
    constexpr float Gutter = 0.15f; // metres beside the lane: behind the kerb people wait, and a bus is wide
    const float room = (LaneOf(driver.lane).width - driver.form.width) / 2 + Gutter;
    const float goal = driver.isUrgent ? (driver.makesWay > 0 ? past : 0) : makesWay ? std::min(Aside, room) : 0;
    own.pulled = engine::MoveToward(own.pulled, goal, driver.speed * 0.3f * Tick);
}

// The player's car when it has made way: just ahead or beside, and so far to the right that the driver gets past.
const Guest* Sirens::PlayerAtEdge(const Driver& driver) const
{
    constexpr float Aside = 0.6f, Ahead = 40, Behind = 9; // metres
    const Guest* player = Player();
    if (!player || player->place.lane != driver.lane) return nullptr;
    const float ahead = player->place.distance - driver.at;
    const float right =
        glm::dot(player->position - facts.roads.PositionOf(player->place), RightOf(facts.roads.WayOf(player->place)));
    return ahead < Ahead && ahead > -Behind && right > Aside ? player : nullptr;
}

}

#include "rules/zones/somebody_comes.h"

#include "engine/core/field_types.h"
#include "traffic/cars/traffic.h"
#include "vehicle/drive/speed.h"

SCENE_FIELDS(SomebodyComes)

void SomebodyComes::OnFixedStep()
{
    constexpr float Ahead = 45; // metres before the line
    constexpr float Slow = 5;   // metres per second, at least
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    if (!player || !player->place) return;
    const city::Lane& on = drivers->facts.roads.lanes[player->place.lane];
    const bool isFirst = on.rule == city::Rule::Free || on.rule == city::Rule::Lights;
    const float left = on.stopLine - player->place.distance - player->form.length / 2;
    if (on.junction != city::None || isFirst || left > Ahead) return void(lane = city::None); // or he was put back
    const bool isNew = std::exchange(lane, player->place.lane) != player->place.lane;
    if (isNew && left > 0) Bring(on, left / std::max(player->speed, Slow));
}

// From each street whose cars go first, to be at the junction when the player is.
void SomebodyComes::Bring(const city::Lane& before, float seconds)
{
    constexpr float Apart = 1.5f; // seconds
    const traffic::RoadFacts& facts = CityDrivers::Get().Drivers()->facts;
    std::vector<int> from;
    for (const int way : before.next)
        for (const int other : facts.roads.junctions[facts.roads.lanes[way].junction].ways)
            if (const int its = facts.roads.lanes[other].before[0];
                facts.MeetingOf(way, other).yields && !std::ranges::count(from, its))
                from.push_back(its);
    for (const int its : from)
    {
        const float speed = facts.roads.lanes[its].speedLimit / ShownSpeed(1);
        Traffic::Bring(facts.roads.Ahead({its, facts.Length(its)}, -speed * seconds), speed);
        seconds += Apart;
    }
}

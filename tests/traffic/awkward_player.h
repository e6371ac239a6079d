// A learner as others on the road fear them: parks anywhere, blocks lanes and junctions, and drives into others.
#pragma once

#include "accidents.h"

class AwkwardPlayer
{
public:
    explicit AwkwardPlayer(traffic::Drivers& drivers) : drivers(drivers) {}

    enum class Deed { ParksAtKerb, ParksOffRoad, StandsInLane, StandsAcross, StandsInJunction, LooksIn, Drives };
    Deed deed = Deed::Drives;
    float stays = 240;     // seconds
    int rammed = 0;        // while it stood
    int last = city::None; // the car that touched it

    // Before each step of the drivers.
    void Step()
    {
        since += traffic::Drivers::Tick;
        heldUp.resize(drivers.cars.size());
        for (int i = 0; i < std::ssize(heldUp); ++i)
            heldUp[i] = drivers.cars[i].stood > 0 && (heldUp[i] || (IsWholeSecond() && HoldsUp(i)));
        if (drivers.guests.empty() ? since > 8 : since > stays && deed != Deed::Drives) Change();
        if (drivers.guests.empty()) return;
        traffic::Guest& guest = drivers.guests[0];
        const int touched = Touched();
        if (deed == Deed::Drives && (touched != city::None || since > 40))
        {
            deed = Deed::StandsInLane;
            guest.speed = 0;
            since = touched != city::None ? stays - 50 : 0;
        }
        else if (deed == Deed::Drives)
            Drive(guest);
        else if (touched != city::None && drivers.cars[touched].speed > 0.5f && !wasTouched)
            ++rammed, last = touched;
        wasTouched = touched != city::None;
    }

    // Whether a driver stands for good reason: the player has driven into that car, or stood in the only lane, and there was none
    // beside it, or somebody came on it.
    bool HasHeldUp(int car) const { return heldUp[car]; }

private:
    bool IsWholeSecond() const { return std::fmod(since, 1.0f) < traffic::Drivers::Tick; }

    bool HoldsUp(int car) const
    {
        if (drivers.guests.empty() || deed == Deed::Drives) return false;
        constexpr int Longest = 60; // a queue; around a block it has no end
        for (int next = car, i = 0; next != city::None && i < Longest; next = WaitsFor(car), ++i) car = next;
        if (car == Touched()) return true;
        const traffic::Guest& guest = drivers.guests[0];
        if (drivers.cars[car].reason != traffic::Reason::Player || !guest.place) return false;
        const city::Lane& lane = drivers.facts.roads.lanes[guest.place.lane];
        const int beside = drivers.facts.Beside(guest.place.lane, true).lane;
        if (lane.left != city::None || lane.right != city::None) return false;
        constexpr float Comes = 60; // metres
        return beside == city::None || std::ranges::any_of(drivers.cars, [&](const traffic::Driver& other) {
                   return other.lane == beside &&
                          glm::distance(drivers.facts.roads.PositionOf({beside, other.at}), guest.position) < Comes;
               });
    }

    // The car that stands ahead on its way.
    int WaitsFor(int car) const
    {
        const traffic::Driver& driver = drivers.cars[car];
        if (driver.ahead != city::None) return driver.ahead;
        for (const auto [lane, before, start] : drivers.Ahead(driver, 40))
        {
            int last = city::None;
            for (int i = 0; i < std::ssize(drivers.cars); ++i)
                if (lane != driver.lane && drivers.cars[i].lane == lane &&
                    (last == city::None || drivers.cars[i].at < drivers.cars[last].at))
                    last = i;
            if (last != city::None) return drivers.cars[last].stood > 0 ? last : city::None;
        }
        // Where the lane ends, for those beside it.
        const city::Lane& own = drivers.facts.roads.lanes[driver.lane];
        const int beside = own.next.empty() ? std::max(own.left, own.right) : city::None;
        for (int i = 0; i < std::ssize(drivers.cars) && beside != city::None; ++i)
            if (drivers.cars[i].lane == beside && drivers.cars[i].stood > 0 && drivers.cars[i].at > driver.at) return i;
        return city::None;
    }

    void Change()
    {
        since = 0;
        if (!drivers.guests.empty()) return drivers.guests.clear(); // it has gone
        const city::RoadGraph& roads = drivers.facts.roads;
        deed = static_cast<Deed>(drivers.Chance(7));
        for (int tries = 0; tries < 1000; ++tries)
        {
            const int lane = static_cast<int>(drivers.Chance(roads.lanes.size()));
            const float length = roads.lanes[lane].line.Length();
            if (roads.lanes[lane].isTram ||
                (roads.lanes[lane].junction != city::None) != (deed == Deed::StandsInJunction))
                continue;
            if (static_cast<float>(drivers.Chance(200)) > length) continue;
            place = {lane, length * static_cast<float>(drivers.Chance(100)) / 100};
            constexpr float BehindJunction = 20; // metres
            if (drivers.Chance(2) == 0) place.distance = std::fmod(place.distance, BehindJunction);
            traffic::Guest guest;
            guest.way = roads.WayOf(place);
            const engine::Vector3 right = city::RightOf(guest.way);
            guest.position = roads.PositionOf(place);
            const float kerb = roads.lanes[lane].width / 2;
            if (deed == Deed::ParksAtKerb) guest.position += right * (kerb - 1);
            if (deed == Deed::ParksOffRoad) guest.position += right * (kerb + 1);
            if (deed == Deed::StandsAcross) guest.way = right;
            if (deed == Deed::LooksIn) // out of a drive, as far as a nose
                guest.position += right * (kerb + 1.2f), guest.way = -right;
            if (deed == Deed::Drives) guest.speed = 7;
            if (std::ranges::any_of(drivers.cars, [&](const traffic::Driver& other) {
                    return other.lane != city::None &&
                           glm::distance(roads.PositionOf({other.lane, other.at}), guest.position) < 40;
                }))
                continue;
            drivers.guests = {guest};
            return;
        }
    }

    void Drive(traffic::Guest& guest)
    {
        const city::RoadGraph& roads = drivers.facts.roads;
        place.distance += guest.speed * traffic::Drivers::Tick;
        if (const float length = roads.lanes[place.lane].line.Length(); place.distance > length)
        {
            const auto& next = roads.lanes[place.lane].next;
            if (next.empty()) return void(since = stays);
            place = {next[drivers.Chance(next.size())], place.distance - length};
        }
        guest.position = roads.PositionOf(place);
        guest.way = roads.WayOf(place);
    }

    int Touched() const
    {
        const traffic::Guest& guest = drivers.guests[0];
        for (int i = 0; i < std::ssize(drivers.cars); ++i)
            if (drivers.cars[i].lane != city::None &&
                Touch(drivers.PlaceOf(i), drivers.cars[i].form, {guest.position, engine::LookRotation(guest.way), 0},
                      guest.form))
                return i;
        return city::None;
    }

    traffic::Drivers& drivers;
    city::LanePlace place;
    float since = 0; // seconds
    std::vector<char> heldUp;
    bool wasTouched = false;
};

#include "traffic/driving/stops.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float Settled = 2; // seconds after which a car that stands there stays
constexpr float Slope = 4;   // metres along the way for each to the side
}

void Stops::StartAt(int number, float right)
{
    const Driver& driver = cars[number];
    const float nose = driver.at + driver.form.length / 2, axle = driver.at + driver.form.Steered();
    Own(number).lastHalt = nose;
    detours.TurnIn(number, {right, 0, 0, axle, axle + std::abs(right) * Slope});
    detours.TurnOut(number);
}

// It signals towards the kerb, and out again before it leaves. Where a queue would never end, somebody lets it out.
void Stops::HeedBusStops(int number, Wish& wish)
{
    constexpr float Signals = 25; // metres before it turns in
    constexpr float Patience = 8; // seconds
    const Driver& driver = cars[number];
    if (std::ranges::count(state.quiet, driver.lane)) return; // there the player is to see another bus
    for (const LanePlace& stop : state.busStops)
    {
        const float toGo = stop.distance - driver.at;
        if (stop.lane != driver.lane || stop.distance <= driver.lastHalt || toGo < -1) continue;
        const float axle = driver.form.Steered(), from = stop.distance - axle, to = stop.distance + axle;
        const float turnsIn = from - stop.apart * Slope;
        const Bow bow{stop.apart, turnsIn, from, to, to + stop.apart * Slope};
        if (!driver.bow.IsThere() && !driver.IsChanging() && turnsIn > driver.at + axle &&
            turnsIn < driver.at + Signals)
        {
            const auto isInTheWay = [&](const Guest& guest) {
                return guest.stood > Settled && !GetsPast(driver, bow, guest);
            };
            if (std::ranges::any_of(guests, isInTheWay))
            {
                Own(number).lastHalt = stop.distance; // those who wait there take the next one
                continue;
            }
            detours.TurnIn(number, bow);
        }
        wish.Heed(StopAt(driver, toGo), Reason::People);
        if (driver.stood < Halt || toGo > 3) continue;
        if (IsLetOut(driver))
            Own(number).lastHalt = stop.distance, detours.TurnOut(number);
        else if (driver.stood > Halt + Patience)
            detours.AskOut(number);
    }
}

void Stops::HeedPayStops(int number, Wish& wish)
{
    const Driver& driver = cars[number];
    constexpr float Pays = 3, Near = 3; // seconds, metres
    for (const LanePlace& stop : state.payStops)
    {
        const float toGo = stop.distance - driver.at;
        if (stop.lane != driver.lane || stop.distance <= driver.lastHalt || toGo < -Near) continue;
        wish.Heed(StopAt(driver, toGo), Reason::Sign);
        if (driver.stood > Pays && toGo < Near) Own(number).lastHalt = stop.distance;
    }
}

// Whoever comes from behind can stop for it, or is past; who stands already does so, if he leaves room before a bay: half out of it, the
// bus would be in everybody's way.
bool Stops::IsLetOut(const Driver& bus) const
{
    constexpr float Gently = 2; // metres per second squared
    const float tail = bus.at - bus.form.length / 2, nose = bus.at + bus.form.length / 2;
    const auto lets = [&](float at, float length, float speed) {
        const float toGo = tail - at - length / 2;
        return at - length / 2 > nose || (toGo > 0 && speed * speed / (2 * toGo) < Gently);
    };
    for (int other = lanes[bus.lane].last; other != None; other = cars[other].ahead)
        if (&cars[other] != &bus && !lets(cars[other].at, cars[other].form.length, cars[other].speed)) return false;
    const bool isInBay = bus.bow.At(bus.at) > bus.form.width;
    const auto blocks = [&](const Guest& guest) {
        for (float ahead = 0; isInBay && ahead < bus.bow.end - bus.at; ahead += 1)
            if (Touches(guest, PlaceOf(bus, ahead), bus.form, 0)) return true;
        return false;
    };
    return std::ranges::none_of(guests, [&](const Guest& guest) {
        if (guest.stood > Settled) return blocks(guest);
        return guest.place.lane == bus.lane && !lets(guest.place.distance, guest.form.length, guest.speed);
    });
}

}

#include "traffic/driving/crossings.h"

#include <algorithm>

using namespace city;

namespace traffic
{

void Crossings::Forget()
{
    if (!Own()) return;
    for (CrossingUse& crossing : *Own())
    {
        crossing.nextCar = CrossingUse::Nobody;
        crossing.carsTurn = std::max(crossing.carsTurn - Tick, 0.0f);
    }
}

bool Crossings::Announce(const Guest& guest, const LanePlace& place)
{
    if (!Own()) return false;
    const float start = -place.distance - guest.form.length / 2;
    bool isBeforePeople = Announce(guest, place.lane, start);
    if (const Lane& way = LaneOf(place.lane); way.junction != None && !way.next.empty())
        isBeforePeople |= // whom it lets go first as it turns
            Announce(guest, way.next[0], start + facts.Length(place.lane));
    return isBeforePeople;
}

// `start`: metres from its front to the beginning of the lane. True where people cross right before it.
bool Crossings::Announce(const Guest& guest, int lane, float start)
{
    bool isBeforePeople = false;
    for (const CrossingAhead& ahead : facts.crossings[lane])
    {
        const float toStripes = start + ahead.stripes.from;
        if (start + ahead.stripes.to + guest.form.length < 0) continue;
        const bool letsGo =
            facts.roads.crossings[ahead.crossing].hasStripes && BrakingFor(toStripes, guest.speed) < Firm;
        float& next = (*Own())[ahead.crossing].nextCar;
        constexpr float Edge = 1.2f, Near = 8; // metres: people walk past the nose of a car that has stopped there
        if (toStripes > -Edge && toStripes < Near && (*Own())[ahead.crossing].people != 0)
        {
            // A driver may stand there for long, and let them go: first those who wait at the kerb already.
            constexpr float Patience = 3; // seconds
            isBeforePeople = true;
            AskForTurn(ahead.crossing, guest.letsWalk, Patience);
        }
        if (toStripes <= (guest.speed < 0.3f ? -Edge : 0))
            next = 0;
        else if (!letsGo && guest.speed > 0.5f)
            next = std::min(next, toStripes / guest.speed);
    }
    return isBeforePeople;
}

void Crossings::HeedPeople(const Driver& driver, Wish& wish)
{
    if (const int behind = driver.past[0]; behind != None) // where its tail may still be
        for (const CrossingAhead& passed : facts.crossings[behind])
            if (facts.Length(behind) - passed.stripes.to < driver.form.length / 2 - driver.at)
                (*Own())[passed.crossing].nextCar = 0;
    for (const auto [lane, before, start] : Ahead(driver, 60))
        for (const CrossingAhead& ahead : facts.crossings[lane])
        {
            const float toStripes = start + ahead.stripes.from;
            if (start + ahead.stripes.to + driver.form.length < 0) continue; // the car is past it
            CrossingUse& use = (*Own())[ahead.crossing];
            if (toStripes <= 0)
            {
                use.nextCar = 0;
                continue;
            }
            const float toStop = start + ahead.stop > 0.1f ? start + ahead.stop : toStripes - 0.4f;
            const float needed = BrakingFor(toStop, driver.speed);
            const bool turns = before != None && LaneOf(before).turn != Turn::Straight;
            const bool letsGo = facts.roads.crossings[ahead.crossing].hasStripes || turns;
            if (use.HasPeople(ahead.metres.from, ahead.metres.to) && needed < Hardest)
            {
                wish.Heed(StopAt(driver, toStop), Reason::People);
                if (toStop < 2) AskForTurn(ahead.crossing, driver.stood, 1);
            }
            else if (driver.speed > 0.5f && (!letsGo || needed > 3.5f))
                use.nextCar = std::min(use.nextCar, toStripes / driver.speed);
        }
}

// Of many people, some wait until a few cars have gone: soon where they have no stripes, which is what `patience` is for.
void Crossings::AskForTurn(int crossing, float stood, float patience)
{
    constexpr float Turn = 6; // seconds
    const Crossing& place = facts.roads.crossings[crossing];
    constexpr float AtStripes = 8;
    if (stood > (place.hasStripes ? AtStripes : patience) && place.signal == None) (*Own())[crossing].carsTurn = Turn;
}

}

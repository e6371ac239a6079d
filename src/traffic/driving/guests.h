// What drivers make of cars that are driven from outside, such as the player's, and of things in the street: where one will go,
// whether it waits or is in the way, and how to keep off it.
#pragma once

#include "traffic/driving/view.h"

namespace traffic
{

class Guests : public Rules<NearGuests, &RoadState::guests>
{
public:
    explicit Guests(RoadState& state) : Rules(state) {}

    void LookAt(Guest& guest);
    void LetWalk(Guest& guest, bool isBeforePeople) const
    {
        guest.letsWalk = isBeforePeople && guest.stood > 0 ? guest.letsWalk + Tick : 0;
    }
    void GiveTurn(const city::LanePlace& place); // to a player just behind it, who has let somebody in there
    void Heed(int number, float reach, Wish& wish)
    {
        Own(number).free = Never;
        if (!guests.empty()) HeedAll(number, reach, wish);
    }
    void Calm(int number) // after a hit
    {
        for (float* seconds : {&Own(number).shaken, &Own(number).pushed}) *seconds = std::max(*seconds - Tick, 0.0f);
    }

    std::optional<float> RoomForPlayer(const Driver& driver) const;
    float WayToSpot(const Driver& driver, const Guest& guest) const;

private:
    void HeedAll(int number, float reach, Wish& wish);
    struct Encounter
    {
        float ahead = Never; // metres to drive until then
        Vector3 way;         // of the car, there
    };
    Encounter FindOnWay(const Driver& driver, const Guest& guest, Vector3 front, Vector3 along, float reach) const;
    float KeepsFrom(const Driver& driver, const Guest& guest, Vector3 way) const;
    bool IsToBeLetIn(const Guest& guest) const;
    bool IsAside(const Guest& guest) const;
    bool HasReasonToStand(const Guest& guest) const; // a light, people, a closed road or a car in front
    void FeelHits(const Guest& guest);
};

}

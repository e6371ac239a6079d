// A person on foot. Set the looks and the pace, choose a way, and Walking does the rest.
#pragma once

#include "traffic/people/walkways.h"

namespace traffic
{

struct Walker
{
    enum class Doing : uint8_t { Walks, Waits, Looks, JumpsBack };

    // The person
    float pace = 1.3f;   // metres per second
    float side = 0.3f;   // metres to keep to the right of a way's middle
    uint32_t chance = 1; // decides at corners
    int looks = 0;       // the same for people who look the same

    // The place
    const Walkways* ways = nullptr;
    int way = 0, next = 0;                   // in `ways`
    bool isBack = false, isNextBack = false; // walks against the line
    float at = 0;                            // metres of the way that lie behind
    Vector3 position{0}, ahead{0, 0, 1};     // ahead: the direction of the face, level
    float speed = 0;

    // The doing
    Doing doing = Doing::Walks;
    float since = 0;        // seconds
    float waited = 0;       // seconds without getting on
    float hurries = 0;      // seconds that are left of it
    float inSight = 0;      // seconds for which the player has driven towards the walker
    bool mayCross = false;  // has looked, and goes
    float aside = 0;        // metres to the right, around others
    float obstacle = 0;     // metres to the right that would lead around what stands in the way
    bool isBlocked = false; // and nothing leads around it

    void Become(Doing newDoing) { doing = newDoing, since = 0; }
    const Walkway& Way() const { return ways->ways[way]; }
    void Enter(const Walkways& all, int newWay, bool back, float metres); // stands there at once
    void TurnRound();
    bool IsOnRoad() const;
    std::pair<float, float> Kerbs() const; // of the road that its way leads over: metres along it, as `at`

    struct Place
    {
        Vector3 point, way;
    };
    Place Ahead(float metres) const; // in the middle of the way
    void ChooseNext();
    unsigned Chance(unsigned count); // below count
};

}

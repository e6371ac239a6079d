// How people on foot get along. One pass moves all of them, without objects: they keep to the right, make room for each other,
// wait at kerbs and lights, look before they cross, and jump back from the player's car.
#pragma once

#include "traffic/people/walkways.h"

#include <functional>
#include <optional>

namespace traffic
{

// A person on foot. Set the looks and the pace, choose a way, and Walking does the rest.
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

class Walking
{
public:
    std::vector<Walker*> walkers; // in any order; those without ways are moved from outside

    struct Car
    {
        Vector3 position, velocity;
        float turn = 0;                  // radians per second, to the right
        Vector3 ahead{0, 0, 1};          // where it faces, level
        float front = 2.3f, side = 0.9f; // metres from its middle
    };
    std::optional<Car> player; // other drivers look out themselves

    std::function<bool(Vector3)> isClosed; // to people on foot, for a while; none: nothing is

    void Step(float seconds, double now); // now: the time by which the lights change

    // The player drives towards the walker, and had time to see it: no other touch is the driver's fault.
    bool IsRunOver(const Walker& one) const;

    static constexpr float Look = 1.4f;                                   // seconds, as the movements have them
    static constexpr float Crouch = 0.2f, Flight = 0.36f, Landing = 0.8f; // of a jump back

private:
    void Step(size_t place);
    void Cross(Walker& one) const;
    void TellDrivers(const Walker& one) const;          // that it is on the crossing, or waits for them
    bool IsGreen(const Walker& one, float later) const; // also where no lights are
    bool IsCarsTurn(const Walker& one) const;
    bool IsFree(const Walker& one, float kerb, float farKerb) const;
    bool IsPlayerComing(const Walker& one, float kerb, float farKerb, float seconds) const;
    bool Flees(Walker& one) const;
    bool LetsCarPass(Walker& one) const;
    bool WaitsAtBarrier(Walker& one) const;
    float RoomToCar(const Walker& one, Vector3 velocity) const;
    void Jump(Walker& one) const;
    void Move(Walker& one, size_t place) const;
    bool IsDrivenTowards(const Walker& one) const;
    void KeepOffCar(Walker& one) const;

    struct Room
    {
        float speed;      // what those ahead allow
        float right = 0;  // metres to the side that would lead past them
        Vector3 shove{0}; // away from others who stand too close
    };
    Room RoomFor(const Walker& one, size_t place, float speed) const;

    float delta = 0;
    double now = 0;
};

}

// What is known of a car of the traffic, and of one that is driven from outside.
#pragma once

#include "traffic/driving/road_facts.h"

#include <array>

namespace traffic
{

using engine::Quaternion;
using engine::Vector3;

struct CarForm
{
    float length = 4.4f, width = 1.8f, axles = 2.7f; // metres; from axle to axle
    float power = 1.9f;                              // metres per second squared, at the start

    // Metres from the middle to where it is steered: long cars by their ends, else their tails would swing into the next lane.
    float Steered() const { return std::max(axles, length * 0.7f) / 2; }
    float Longer() const { return std::max(length - 5, 0.0f); } // than most: so much more room it needs to turn out
};

// What a driver slows down or stands for, and drives on when nothing of it is left, whatever became of its cause.
enum class Reason : uint8_t { None, Front, Light, Sign, People, Player, Script };

// A way around something: so many metres to the right of the lane from `from` to `to`, and less and less up to its ends.
struct Bow
{
    float right = 0, start = 0, from = 0, to = 0, end = 0; // along the driver's lane

    bool IsThere() const { return right != 0; }
    float At(float distance) const;
    bool IsOn(float begin, float length) const { return IsThere() && start < begin + length && end > begin; }
    void Shift(float by) { start += by, from += by, to += by, end += by; }
};

// A driver's parts. All may read them, and each is changed by one class only.

struct OnRoad // Drivers
{
    CarForm form;
    int lane = None; // None: this number is free
    float at = 0;    // where the middle of the car is, along the lane
    float speed = 0; // metres per second
    float push = 0;  // metres per second squared
    float moved = 0; // metres, in the last step
    float stood = 0; // seconds
    Reason reason = Reason::None;
    int8_t indicates = 0;            // -1: to the left, 1: to the right
    int ahead = None, behind = None; // on the same lane

    bool IsBraking() const { return push < -0.7f || (speed < 0.3f && reason != Reason::None); }
};

struct OnItsWay // Routes
{
    std::array<int, 4> next{None, None, None, None}; // the lanes after this one, as far as they are decided
    std::array<int, 2> past{None, None};             // those before this one
    std::vector<int> route;                          // the lanes that it was told to take; empty: any
};

struct AtJunctions // Junctions
{
    std::array<int, 2> ways{None, None}; // through junctions: claimed, and not yet left
    bool hasStopped = false;             // at the stop sign ahead
};

struct ChangingLanes // LaneChanges
{
    // `aside` metres to the right at `changeFrom`, in the middle of the new lane at `changeTo`.
    float aside = 0, changeFrom = 0, changeTo = 0;
    int changesFrom = None; // the lane
    int8_t wantedSide = 0;  // the lane to change to: -1 to the left, 1 to the right
    float wantedFor = 0;    // seconds since that was decided
    int alsoBehind = None;  // one beside it that is let in
    bool hasLetIn = false;  // one on this lane: the next one's turn comes later

    bool IsChanging() const { return aside != 0; }
};

struct GoingRound // something, such as a parked car: Detours
{
    Bow bow;
    bool asksToPass = false; // it has stood there for long: others are to let it pass
    int givesWayTo = None;   // it stops for this car, which goes around something
    int goesAfter = None;    // it waits until this car has gone, which has stopped for it, and stood for longer
    float backs = 0;         // metres still to drive back, from standing too close behind it
    bool isHalting = false;  // beside the kerb, or on its way there
};

struct NearGuests // Guests
{
    float free = 0;   // metres to drive before it would touch a guest that stands
    float shaken = 0; // seconds for which it still stands after a guest has driven into it
    float pushed = 0; // seconds for which another push is still a part of the same accident
};

struct MakingWay // for one with a blue light: Sirens
{
    float pulled = 0;   // metres to the right of its way, so that the other one gets past
    float makesWay = 0; // seconds for which it still does so
};

struct Halting // Stops
{
    float lastHalt = -1; // the last bus stop or toll booth, along its lane
};

struct Orders // whoever has put the car there, by Drivers::OrdersFor
{
    float hurry = 0.95f;                                     // the speed, as a share of what is allowed
    float topSpeed = std::numeric_limits<float>::infinity(); // metres per second
    bool isHeld = false;                                     // by a script
    bool isUrgent = false;                                   // with a blue light: all make way
    bool isBus = false;                                      // halts at bus stops, and may use their lanes
};

// What all look at comes first and the list of lanes last: in another order, the traffic takes a tenth longer.
struct Driver : OnRoad, AtJunctions, ChangingLanes, GoingRound, NearGuests, MakingWay, Halting, Orders, OnItsWay
{
};

// A car that is driven from outside, such as the player's; or a thing in the street.
struct Guest
{
    Vector3 position, way; // of its middle; ahead
    CarForm form;
    float speed = 0, backs = 0; // metres per second: ahead; and in reverse
    int indicates = 0;
    bool isThing = false;    // keeps no rules
    bool canBePassed = true; // else all wait until it has gone
    bool mayBackUp = false;  // to a spot or out of it again, so that others leave room
    Vector3 spot;            // the middle of that one

    // Found in each step:
    city::LanePlace place;
    float stood = 0;         // seconds
    float idle = 0;          // seconds for which it has stood there for no reason
    bool isInTheWay = false; // others drive around it
    bool hasMadeWay = false; // for a siren: it is at the right edge of its lane
    float letIn = 0;         // seconds for which others stop for it before a junction
    float was = 0;           // its speed in the step before
    float hasTurn = 0;       // seconds for which it goes first where a lane ends: it has let one in
    float letsWalk = 0;      // seconds for which it has stood before people who cross one after the other

    // Others who let it in go on to stand for so long as it moves. Whoever is told to go needs most of that.
    static constexpr float SetsOff = 4; // seconds
    bool HasTimeToGo() const { return letIn > SetsOff - 1; }
};

}

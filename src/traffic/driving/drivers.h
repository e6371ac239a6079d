// The driving core: the cars that drive by themselves along the lanes of the road graph. Each keeps its distance, stops at
// lights, signs and for people, gives way, enters a junction only when it can leave it, changes lanes and indicates.
//
//     traffic::Drivers drivers(*city::RoadGraph::Current(), seed);
//     const int car = drivers.Add({.length = 4.6f}, roads.NearestLane(place));
//     drivers.Step(time::Now());                                   // every Tick
//     const auto [position, rotation] = drivers.PlaceOf(car);
//
// The same seed and the same steps give the same traffic. Cars are known by their numbers, which are used again.
#pragma once

#include "engine/core/random.h"
#include "traffic/crossing_use.h"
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

struct Driver
{
    CarForm form;
    float hurry = 0.95f;                                     // the speed, as a share of what is allowed
    float topSpeed = std::numeric_limits<float>::infinity(); // metres per second

    int lane = None; // None: this number is free
    float at = 0;    // where the middle of the car is, along the lane
    float speed = 0; // metres per second
    float push = 0;  // metres per second squared
    float moved = 0; // metres, in the last step
    float stood = 0; // seconds
    Reason reason = Reason::None;
    int8_t indicates = 0;    // -1: to the left, 1: to the right
    bool isHeld = false;     // by a script
    bool hasStopped = false; // at the stop sign ahead

    bool isUrgent = false;  // with a blue light: all make way
    bool isBus = false;     // halts at bus stops, and may use their lanes
    float lastHalt = -1;    // the last bus stop or toll booth, along its lane
    bool isHalting = false; // beside the kerb, or on its way there

    std::array<int, 4> next{None, None, None, None}; // the lanes after this one, as far as they are decided
    std::array<int, 2> past{None, None};             // those before this one
    std::vector<int> route;                          // the lanes to take; empty: any

    // A change of lane: `aside` metres to the right at `changeFrom`, in the middle of the new one at `changeTo`.
    float aside = 0, changeFrom = 0, changeTo = 0;
    int changesFrom = None; // the lane
    Bow bow;
    // Going around something, such as a parked car.
    bool asksToPass = false; // it has stood there for long: others are to let it pass
    int givesWayTo = None;   // it stops for this car, which goes around something
    int goesAfter = None;    // it waits until this car has gone, which has stopped for it, and stood for longer
    float backs = 0;         // metres still to drive back, from standing too close behind it

    float free = 0;     // metres to drive before it would touch a guest that stands
    float shaken = 0;   // seconds for which it still stands after a guest has driven into it
    float pushed = 0;   // seconds for which another push is still a part of the same accident
    float pulled = 0;   // metres to the right of its way, so that one with a blue light gets past
    float makesWay = 0; // seconds for which it still makes way

    int8_t wantedSide = 0; // the lane to change to: -1 to the left, 1 to the right
    float wantedFor = 0;   // seconds since that was decided

    int ahead = None, behind = None;     // on the same lane
    int alsoBehind = None;               // one beside it that is let in
    bool hasLetIn = false;               // one on this lane: the next one's turn comes later
    std::array<int, 2> ways{None, None}; // through junctions: claimed, and not yet left

    bool IsBraking() const { return push < -0.7f || (speed < 0.3f && reason != Reason::None); }
    bool IsChanging() const { return aside != 0; }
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
    float letIn = 0;         // seconds for which others stop for it before a junction
    float was = 0;           // its speed in the step before
    float hasTurn = 0;       // seconds for which it goes first where a lane ends: it has let one in
    float letsWalk = 0;      // seconds for which it has stood before people who cross one after the other

    Guest WithRoomBehind() const;
};

// A lane that only buses use, up to its end or less far.
struct ReservedLane
{
    int lane;
    float until; // metres along it
};

class Drivers
{
public:
    static constexpr float Tick = 0.1f; // seconds from one step to the next

    Drivers(const city::RoadGraph& roads, uint64_t seed);

    // None where there is no room for it.
    int Add(const CarForm& form, const city::LanePlace& place);
    void Remove(int car);
    bool IsLetOut(const Driver& bus) const;         // of its stop
    void SetRoute(int car, std::vector<int> lanes); // empty: any
    void Step(double now);                          // what the clock of the lights shows

    float grip = 1; // of their tyres, as a share of that on a dry road: on snow they are slower, and slide in bends
    std::vector<Driver> cars;
    std::vector<Guest> guests;                     // kept by the caller
    std::vector<Guest> closures;                   // so are closed pieces of road; cars that are there leave
    const Guest* Player() const;                   // the first guest that drives, if any
    std::vector<CrossingUse>* crossings = nullptr; // people on foot; none: there are none
    std::vector<city::LanePlace> busStops; // `apart`: metres to the right of the lane's middle, where the bus stands
    std::vector<city::LanePlace> payStops; // where all halt for a moment; kept by the caller
    std::vector<int> quiet;                // lanes that are only taken where there is no other way; kept by the caller
    std::vector<ReservedLane> busLanes;    // the same
    bool IsClosedTo(const Driver& driver, int lane, float at) const; // so many metres along that bus lane, or before it

    struct Place
    {
        Vector3 position;
        Quaternion rotation;
        float steer; // degrees of the front wheels
    };
    // `share` of the last step: 0 where the car was before it, 1 where it is.
    Place PlaceOf(int car, float share = 1) const;

    // The lanes that the car will drive along, with the metres from its front to the beginning of each.
    city::LanesAhead Ahead(const Driver& driver, float reach) const
    {
        return {facts.roads, {driver.lane, driver.at + driver.form.length / 2}, driver.past[0], driver.next, reach};
    }

    struct GroupLight
    {
        int group;
        city::Signal light;
    };
    // What a junction's lights had better show now. A group stays green while nobody else wants to go. It turns yellow where
    // nobody comes there any more, the player has waited for long, or somebody in the middle can't turn left before. Those that
    // are Late needn't wait where nobody turns left. None: as ever.
    std::optional<GroupLight> ServedLights(int junction) const;

    uint64_t Chance(uint64_t count) { return chance.Below(count); } // 0 .. count - 1
    void SetSeed(uint64_t seed) { chance = engine::random::Stream(seed); }
    const RoadFacts facts;

private:
    struct Use // of a way through a junction, by the order in which it was claimed
    {
        int car, way; // a guest's car is None
        float length;
        float rear;          // along the way; below 0 the car is still to come
        float until;         // as far as its front may go
        bool isWide = false; // drives around something there, and needs all the room
    };
    struct Approach
    {
        int car, way;
        float distance, speed; // from its front to the beginning of the way
    };
    struct JunctionState
    {
        std::vector<Use> uses;
        std::vector<Approach> approaches;
    };
    struct Claim // of a part of a lane, by a car that drives around something beside it
    {
        int car;
        float from, to;
        bool isEnd = false; // it gets past whoever stands there already, as long as he stays
    };
    struct LaneState
    {
        int last = None; // the car nearest to its beginning
        int count = 0;
        std::vector<int> leaving; // cars that are changing to the lane beside it
        std::vector<Claim> claims;
    };
    struct Obstacle // metres before a car's front, and to the right of its lane's middle
    {
        float from, to, left, right;
    };
    struct Wish // the hardest of all that a driver has to heed
    {
        float push;
        Reason reason = Reason::None;
        float room = Never; // metres to drive at most
        void Heed(float other, Reason why)
        {
            if (other < push) push = other, reason = why;
        }
    };

    const city::Lane& LaneOf(int lane) const { return facts.roads.lanes[lane]; }
    float PlaceBeside(const Driver& driver, int lane) const // as far along the lane beside its own
    {
        return facts.PlaceBeside(driver.lane, driver.at, lane);
    }
    Vector3 PointOf(const Driver& driver, float ahead) const;
    Place PlaceOf(const Driver& driver, float ahead) const;

    // ---- ways.cpp

    void PutOnLane(int number, int lane, float at);
    void TakeOffLane(int number);
    void DecideNext(int number);
    int Choose(const Driver& driver, int lane, int except = None);
    bool IsBesideRoute(const Driver& driver, int lane) const;
    int8_t SideOfRoute(const Driver& driver) const;
    void GoAnotherWay(int number);
    bool IsShut(int way) const;
    void Move(int number, float distance);

    // ---- One step

    void Drive(int number);
    Wish WishFor(Driver& driver) const;
    void Obey(int number, const Wish& wish);
    void Indicate(Driver& driver) const;
    float EntrySpeed(const Driver& driver, float start) const;
    float Follow(const Driver& driver, float gap, float speed) const;
    // Metres per second squared, to stand there.
    static float BrakingFor(float distance, float speed) { return speed * speed / (2 * std::max(distance, 0.1f)); }
    static constexpr float Firm = 3.5f; // the same: where a yellow light asks for more, a car goes on
    static float StopAt(const Driver& driver, float distance);
    void StayBehind(const Driver& driver, float gap, float speed, Wish& wish) const;

    void HeedCars(int number, Wish& wish);
    void HeedTails(int number, int way, float start, Wish& wish) const;
    bool GetsPastAside(const Driver& driver, const Driver& other) const;
    void HeedPeople(const Driver& driver, Wish& wish);
    void AskForTurn(int crossing, float stood, float patience);
    void HeedBusStops(int number, Wish& wish);
    void HeedPayStops(Driver& driver, Wish& wish) const;

    // ---- blue_lights.cpp

    void ClearTheWay(const Driver& urgent);
    void PullAside(Driver& driver, float& limit) const;
    const Guest* PlayerAtEdge(const Driver& driver) const;

    // ---- lane_changes.cpp

    float MergingPoint(int lane, float from) const;
    bool EndsSoon(const Driver& driver, int lane) const;
    float LeftToMerge(const Driver& driver, int lane, float start) const;
    bool IsItsTurn(const Driver& driver, float left) const;
    void ThinkOfChange(int number);
    int8_t WantedSide(const Driver& driver, bool mustChange);
    bool CanChange(int number, int lane) const;
    bool GuestsLetIn(const Driver& driver, int lane) const;
    void GiveTurn(const city::LanePlace& place); // to a player just behind it, who has let somebody in there
    bool GetsInBeside(const Guest& guest, const Driver& driver, int lane) const;
    void LetPast(const Driver& driver, Wish& wish) const;
    void Steer(Driver& driver, int lane) const;
    static bool PullsOutBehind(const Guest& guest, const Driver& driver);
    float WayOfChange(const Driver& driver) const;
    void AskForGap(int number, int lane);
    void Change(int number, int lane);
    void EndChange(int number);
    void HeedChanges(int number, Wish& wish);

    // ---- guests.cpp

    void Announce(Guest& guest);
    bool HeedPeople(const Guest& guest, int lane, float start);
    bool FitsSignal(const Guest& guest, int way) const;
    city::LanePlace SignalledPlace(const Guest& guest) const; // in a junction
    bool IsToBeLetIn(const Guest& guest) const;
    bool HasReasonToStand(const Guest& guest) const; // a light, people, a closed road or a car in front
    void HeedGuests(Driver& driver, float reach, Wish& wish) const;
    std::optional<float> LeftForPlayer(const Driver& driver) const;
    float LeftToSpot(const Driver& driver, const Guest& guest) const;
    void FeelHits(const Guest& guest);
    static bool Touches(const Guest& guest, const Place& place, const CarForm& form, float margin);
    // Metres between a car and a guest: from where on it stops for it, and while it drives around it.
    static constexpr float Margin = 0.2f, Close = 0.12f;
    static constexpr float SetsOffWithin = 3; // seconds: others count on it that a player who stands drives on by then

    // ---- lights.cpp

    bool IsRed(int way) const;
    bool TurnsGreen(int lane, double from, double until) const;
    bool IsAnyCrossing(int junction, int group, bool (*is)(const CrossingUse&)) const;

    // ---- junctions.cpp

    void Announce(int car, const Driver& driver);
    void HeedJunctions(int number, Wish& wish);
    bool HeedWay(int number, int way, int before, float start, Wish& wish);
    bool HeedEarlier(int number, const Use& own, float start, Wish& wish);
    Reason StaysAtLine(int number, int way, float start, float line);
    bool TurnsTowardsPeople(int way) const;
    float MiddleOf(int way) const;
    Reason MayEnter(int number, int way, float start, float line, bool isOnIt, float& until);
    bool IsInTheWay(const Use& use, int way, float start, const Driver& driver, float until) const;
    bool IsIn(const Use& use, int way) const;
    static bool LetsPass(const Guest& player, const Meeting& meeting);
    static bool CantGoOn(const Driver& driver);
    bool Crosses(const Driver& driver, float reach, int way) const;
    bool GoesFirst(const Approach& other, int way, float start, const Driver& driver) const;
    bool IsLetIn(const Approach& other, float start, const Driver& by) const;
    bool HasRoomBehind(int number, int way) const;
    bool IsExitJammed(int way) const;
    Use* UseOf(int number, int way);
    void Release(int number, int way);

    // ---- detours.cpp

    void HeedClosures(const Driver& driver, float reach, Wish& wish) const;
    bool IsClosed(const Guest& closure, const Driver& driver, float ahead) const; // so many metres before the car
    static bool IsWithin(const Guest& closure, Vector3 nose, const CarForm& form);
    bool HasToLeave(const Driver& driver) const; // the road has been closed around the car
    void HeedClaims(int number, int lane, float start, int gaveWayTo, Wish& wish);
    float FreedBy(const Claim& claim, int lane) const;
    void LetIn(const Driver& driver, Wish& wish) const;
    bool IsClosedAhead(const city::LanePlace& place) const;
    void GoRound(int number);
    void BackUp(int number);
    std::optional<Obstacle> ObstacleAhead(const Driver& driver) const;
    Bow BowAround(const Driver& driver, const Obstacle& obstacle, float right, float late) const;
    bool MeetsOthers(int number, const Bow& bow, int junction) const;
    bool TryToGoRound(int number, const Obstacle& obstacle, float right, float late);
    using Claims = std::vector<std::pair<int, Claim>>; // with their lanes
    bool ClaimEnds(int number, const Bow& bow, int way, float start, Claims& claims) const;
    bool GetsPastCars(int number, const Bow& bow) const;
    Guest AsGuest(int car) const; // one that stands
    bool GetsPast(Driver driver, const Bow& bow, const Guest& guest) const;
    bool GetsPast(Driver driver, float until, const Guest& guest) const;
    bool MayPass(int lane, const Claim& part, float seconds);
    bool WaitsLonger(int way, const Driver& than) const;
    void EndBow(int number);

    std::vector<LaneState> lanes;
    std::vector<JunctionState> junctions;
    std::vector<int> free;
    double time = 0;
    int step = 0;
    engine::random::Stream chance; // its own: what else happens in the game changes nothing here
};

}

#include "traffic/people/walking.h"

#include "city/street_meshes.h"
#include "traffic/crossing_use.h"

#include <algorithm>

namespace traffic
{

using city::None, city::RightOf, engine::Clamp, engine::MoveToward, engine::Normalized;
using Doing = Walker::Doing;

namespace
{

// Metres.
constexpr float Sight = 1.2f;   // along the way, to the point that one walks towards
constexpr float Edge = 0.8f;    // from the middle of a pavement; the farthest that people walk
constexpr float Behind = 0.35f; // the kerb one waits
constexpr float Body = 0.4f;
constexpr float Reach = 2.2f; // so near one makes room for others
constexpr float Early = 4;    // and for those who make none themselves

// Seconds.
constexpr float Patience = 100;  // at a kerb. Then one goes elsewhere; longer than the lights take
constexpr float Blocked = 6;     // where a person or a thing is in the way
constexpr float LightsClear = 5; // from the end of the green beside them until others may go

constexpr float Turning = 220; // degrees per second
constexpr float Gait = 3;      // metres per second squared
constexpr float Hurry = 1.9f;  // times one's pace
constexpr float Slow = 0.15f;  // metres per second: as good as standing

Vector3 Level(Vector3 way) { return Normalized({way.x, 0, way.z}); }

Vector3 Turned(Vector3 from, Vector3 to, float degrees)
{
    if (to == Vector3(0)) return from; // already there
    const float angle = engine::SignedAngle(from, to, engine::Up);
    return Normalized(engine::AngleAxis(Clamp(angle, -degrees, degrees), engine::Up) * from);
}

}

void Walking::Step(float seconds, double time)
{
    delta = seconds;
    now = time;
    if (player) player->velocity.y = 0; // a car that is set down falls a little
    ForgetPeople();
    // Neighbours in the list are near each other in the town.
    std::ranges::sort(walkers, {}, [](const Walker* one) { return one->position.x; });
    for (size_t i = 0; i < walkers.size(); ++i)
        if (const auto* ways = walkers[i]->ways)
            if (!ways->roads || ways->roads == city::RoadGraph::Current()) Step(i);
}

void Walking::Step(size_t place)
{
    Walker& one = *walkers[place];
    one.since += delta;
    one.hurries -= delta;
    one.inSight = IsDrivenTowards(one) ? one.inSight + delta : 0;
    if (one.doing == Doing::JumpsBack || Flees(one))
    {
        Jump(one);
        if (one.Way().IsOverRoad()) TellDrivers(one);
    }
    else
    {
        if (one.Way().IsOverRoad()) Cross(one);
        Move(one, place);
    }
    if (player && !IsRunOver(one)) KeepOffCar(one);
}

// At the kerb a walker waits until the way is free, looks, and goes if it still is.
void Walking::Cross(Walker& one) const
{
    const auto [kerb, farKerb] = one.Kerbs();
    if (one.at > farKerb) return;
    if (one.at < kerb && (!IsGreen(one, 0) || IsCarsTurn(one))) one.mayCross = false; // others were in the way
    const bool isAtKerb = one.at >= std::max(kerb - Behind - one.side, 0.0f) || one.speed < Slow; // or behind others
    if (one.doing == Doing::Walks && !one.mayCross && isAtKerb) one.Become(Doing::Waits);
    const bool isDue = one.doing == Doing::Waits || (one.doing == Doing::Looks && one.since >= Look);
    if (isDue)
    {
        const bool isFree = IsFree(one, kerb, farKerb);
        one.mayCross = isFree && one.doing == Doing::Looks;
        if (one.mayCross)
            one.Become(Doing::Walks), one.waited = 0;
        else if (isFree)
            one.Become(Doing::Looks);
        else if (one.doing == Doing::Looks)
            one.Become(Doing::Waits);
    }
    TellDrivers(one);
}

void Walking::TellDrivers(const Walker& one) const
{
    const Walkway& way = one.Way();
    const auto [kerb, farKerb] = one.Kerbs();
    if (one.at > farKerb) return;
    // Cars don't wait for a walker who lets them go, nor for one who can't pass the player's car.
    const bool isShut = player && glm::length(player->velocity) < Slow && IsPlayerComing(one, kerb, farKerb, 0);
    constexpr float Near = 1.2f; // metres: farther back somebody stands in the way
    const bool waits = one.doing != Doing::Walks && one.at > kerb - Near && !IsCarsTurn(one) && !isShut;
    if (way.crossing >= std::ssize(CrossingsInUse()) || way.crossing == None) return;
    CrossingsInUse()[way.crossing].isWaitedAt |= one.doing == Doing::Waits && way.signal != None;
    if (!one.mayCross && !(waits && way.hasStripes && way.signal == None)) return;
    const float from = std::max(one.at, kerb);
    const auto metre = [&](float along) {
        return way.crossingFrom + way.crossingBy * (one.isBack ? way.line.Length() - along : along);
    };
    CrossingsInUse()[way.crossing].AddPerson(metre(from), metre(farKerb));
}

bool Walking::IsGreen(const Walker& one, float later) const
{
    const Walkway& way = one.Way();
    if (way.signal == None) return true;
    const city::RoadGraph& roads = *one.ways->roads;
    return roads.MaySetOffOnFoot(way.junction, way.signal, now) &&
           roads.SignalAt(way.junction, way.signal, now + later) == city::Signal::Green;
}

bool Walking::IsCarsTurn(const Walker& one) const
{
    const auto& use = CrossingsInUse();
    const int crossing = one.Way().crossing;
    return crossing != None && crossing < std::ssize(use) && use[crossing].carsTurn > 0;
}

bool Walking::IsFree(const Walker& one, float kerb, float farKerb) const
{
    const Walkway& way = one.Way();
    if (one.at < kerb && IsCarsTurn(one)) return false;
    const float seconds = (farKerb - std::max(kerb, one.at)) / one.pace + 0.5f;
    if (!IsGreen(one, 0) || !IsGreen(one, std::max(seconds - LightsClear, 0.0f))) return false;
    if (const auto& use = CrossingsInUse(); way.crossing != None && way.crossing < std::ssize(use))
        if (use[way.crossing].nextCar < seconds) return false;
    return !IsPlayerComing(one, kerb, farKerb, seconds);
}

// Whether the player's car is on the way over the road, or comes and can't stop in time or needn't.
bool Walking::IsPlayerComing(const Walker& one, float kerb, float farKerb, float seconds) const
{
    constexpr float HalfCrossing = 1, OnIt = -0.8f; // metres
    constexpr float Reaction = 1.2f, Brakes = 3.5f; // seconds, metres per second squared: of a learner
    constexpr float Standing = 0.4f;                // metres per second
    if (!player) return false;
    const Vector3 start = one.Ahead(kerb - one.at).point, over = Level(one.Ahead(0).way), along = RightOf(over);
    const float width = farKerb - kerb;
    const Vector3 from = player->position - start;
    const bool goesFirst = one.Way().hasStripes || one.Way().signal != None;
    // Where nothing makes it wait, a car that comes along the other street may turn in.
    const float nears = -glm::dot(player->velocity, Level(from));
    const bool mayTurnIn = nears > Standing && glm::length(from) - player->front < nears * seconds;
    if (!goesFirst && one.at < kerb && mayTurnIn) return true;
    const float gap = std::abs(glm::dot(from, along)) - player->front - HalfCrossing;
    const float closing = -glm::dot(player->velocity, along) * (glm::dot(from, along) < 0 ? -1.0f : 1.0f);
    const auto meets = [&](float place) { return place > -player->side - Body && place < width + player->side + Body; };
    if (gap < OnIt) return meets(glm::dot(from, over));
    if (closing < Standing || !meets(glm::dot(from + player->velocity * (std::max(gap, 0.0f) / closing), over)))
        return false;
    return goesFirst ? gap < closing * Reaction + closing * closing / (2 * Brakes) : gap < closing * seconds;
}

// From the player's car, where it would hit the walker in a moment: back, or on where that is the shorter way out.
bool Walking::Flees(Walker& one) const
{
    constexpr float Moment = 0.75f, Harmless = 1.5f; // seconds, metres per second
    if (!player) return false;
    const Vector3 from = one.position - player->position;
    if (std::abs(from.x) > 20 || std::abs(from.z) > 20) return false;
    const float speed = glm::length(player->velocity);
    if (speed < Harmless) return false;
    const Vector3 drives = player->velocity / speed, right = RightOf(drives);
    const float gap = glm::dot(from, drives) - player->front;
    if (gap < -player->front || gap > speed * Moment) return false;
    // Across the car's way, which may be a bend: the walker's speed, and place as the car comes.
    float across = glm::dot(one.ahead, right);
    const float soon = std::max(gap, 0.0f) / speed, bend = player->turn * speed * soon * soon / 2;
    const float side = across < 0 ? -1.0f : 1.0f, now = (glm::dot(from, right) - bend) * side;
    across *= side;
    const float Wide = player->side + Body;
    if (std::abs(now + across * one.speed * soon) > Wide) return false;
    const float run = one.pace * Hurry, runs = run * soon - (run - one.speed) * (run - one.speed) / (2 * Gait);
    // A jump back is the wrong way where the car turns in behind the walker.
    constexpr float Back = 0.6f, Turns = 6; // metres per second: of a jump on the whole; of a car at most
    const bool turnsBehind = speed < Turns && !one.Way().IsOverRoad() &&
                             RoomToCar(one, one.ahead * run) > std::max(RoomToCar(one, -one.ahead * Back), 0.0f);
    if (turnsBehind || now + across * std::max(runs, 0.0f) > Wide)
    {
        one.hurries = 1;
        return false;
    }
    if (across < 0.35f) one.ahead = right * (now < 0 ? side : -side); // along the car's way: now across it
    one.Become(Doing::JumpsBack);
    return true;
}

void Walking::Jump(Walker& one) const
{
    constexpr float Speed = 2.4f;
    one.speed = 0;
    if (one.since > Crouch && one.since <= Crouch + Flight) one.position -= one.ahead * (Speed * delta);
    if (one.since > Crouch + Flight + Landing) one.Become(Doing::Walks);
}

// Where the player's car stands on the pavement or turns over it, into a car park. A walker who is out of its way sooner by
// walking hurries on.
bool Walking::LetsCarPass(Walker& one) const
{
    constexpr float Near = 10, Storey = 2, Respect = 0.3f; // metres
    if (!player || one.IsOnRoad()) return false;           // there it is the car that waits
    const float speed = glm::length(player->velocity);
    const float enough = Respect * engine::Clamp01(speed); // past one that stands there is always room
    const Vector3 from = one.position - player->position;
    if (std::abs(from.x) > Near || std::abs(from.z) > Near || std::abs(from.y) > Storey) return false;
    const float walks = RoomToCar(one, one.ahead * (one.hurries > 0 ? one.pace * Hurry : one.pace));
    if (walks >= enough) return false;
    constexpr float Brushes = -2 * Body;
    if (one.mayCross && speed < Slow && walks > Brushes) return false; // past the nose of one that lets him cross
    const float stands = RoomToCar(one, Vector3(0));
    // A walker who has stopped stays, as a bend may end sooner than it seems.
    const bool waits = walks < stands + (one.speed < Slow ? enough : 0);
    if (!waits && stands < walks) one.hurries = 0.5f;
    return waits;
}

// Until the way is open again. Whoever is in there hurries out by the nearer end.
bool Walking::WaitsAtBarrier(Walker& one) const
{
    constexpr float Before = 1, Farthest = 50; // metres
    if (!isClosed) return false;
    if (!isClosed(one.position)) return isClosed(one.Ahead(Before).point);
    if (one.hurries > 0) return false;
    one.hurries = 1;
    const auto wayOut = [&](Vector3 ahead) {
        float metres = 0;
        while (metres < Farthest && isClosed(one.position + ahead * metres)) ++metres;
        return metres;
    };
    if (wayOut(-one.ahead) < wayOut(one.ahead)) one.TurnRound();
    return false;
}

// The least that will be between them in the next moment, in metres; below 0 they touch.
float Walking::RoomToCar(const Walker& one, Vector3 velocity) const
{
    constexpr float Moment = 1.5f, Step = 0.1f; // seconds
    constexpr float Foreseen = 6;               // metres ahead of the car that a walker foresees
    const float foresight = Foreseen / std::max(glm::length(player->velocity), 0.1f);
    float least = 100;
    for (float later = 0; later <= Moment; later += Step)
    {
        const float drives = std::min(later, foresight), turned = glm::degrees(player->turn * drives);
        const Vector3 car = player->position + engine::AngleAxis(turned / 2, engine::Up) * player->velocity * drives,
                      ahead = engine::AngleAxis(turned, engine::Up) * player->ahead;
        const Vector3 from = one.position + velocity * later - car;
        const Vector2 apart{std::abs(glm::dot(from, RightOf(ahead))) - player->side,
                            std::abs(glm::dot(from, ahead)) - player->front};
        const float outside = glm::length(glm::max(apart, Vector2(0)));
        least = std::min(least, outside + std::min(std::max(apart.x, apart.y), 0.0f) - Body);
    }
    return least;
}

// Before the end that the car drives with, where the driver looks.
bool Walking::IsDrivenTowards(const Walker& one) const
{
    constexpr float Standing = 0.3f, Storey = 2; // metres per second, metres
    if (!player) return false;
    const Vector3 from = one.position - player->position;
    const float speed = glm::dot(player->velocity, player->ahead);
    const float gap = glm::dot(from, player->ahead) * (speed < 0 ? -1.0f : 1.0f) - player->front;
    const float beside = std::abs(glm::dot(from, RightOf(player->ahead))) - player->side;
    const float most = gap < 0 ? -Body : gap + Body; // a small car is shorter than that
    return std::abs(speed) > Standing && std::abs(from.y) < Storey && gap > -player->front && beside < most;
}

bool Walking::IsRunOver(const Walker& one) const
{
    constexpr float Reaction = 0.7f, LooksBack = 2; // seconds
    constexpr float Fast = 4.5f;                    // metres per second
    const bool isBack = player && glm::dot(player->velocity, player->ahead) < 0;
    return one.inSight > (isBack ? LooksBack : Reaction) && glm::length(player->velocity) > Fast;
}

// Out of the player's car, by the nearest side: whoever is touched steps aside, before a car that sets off too.
void Walking::KeepOffCar(Walker& one) const
{
    constexpr float Shoulder = 0.25f, Storey = 2, Near = 20; // metres
    constexpr float Sidestep = 2;                            // metres per second
    const Vector3 from = one.position - player->position, right = RightOf(player->ahead);
    if (std::abs(from.x) > Near || std::abs(from.z) > Near || std::abs(from.y) > Storey) return;
    const float along = glm::dot(from, player->ahead), across = glm::dot(from, right);
    const float inside = player->front + Shoulder - std::abs(along), deep = player->side + Shoulder - std::abs(across);
    if (inside <= 0 || deep <= 0) return;
    const Vector3 out = right * (across < 0 ? -1.0f : 1.0f), away = player->ahead * (along < 0 ? -1.0f : 1.0f);
    one.inSight = 0; // until he is out of the way
    // Round a car that stands they walk on their way; from one that moves they get aside.
    const bool stands = glm::length(player->velocity) < Slow;
    const bool walksInto = stands && one.speed > Slow && glm::dot(one.ahead, out) < 0;
    one.position += inside < deep ? away * inside + out * (stands ? 0 : std::min(deep, Sidestep * delta))
                                  : out * deep + away * (walksInto ? std::min(inside, one.speed * delta) : 0);
}

Walking::Room Walking::RoomFor(const Walker& one, size_t place, float speed) const
{
    constexpr float Shoulders = 0.6f, Arm = 0.9f, Touching = 0.6f, Pushing = 0.4f; // metres
    constexpr float Squeeze = 0.4f; // of one's speed, past those who don't go the same way
    Room room{speed};
    bool meetsAnother = false;
    const Vector3 right = RightOf(one.ahead);
    const auto meet = [&](const Walker& other) {
        const Vector3 to = other.position - one.position;
        const float apart = std::sqrt(to.x * to.x + to.z * to.z);
        if (apart > (other.ways ? Reach : Early) || std::abs(to.y) > 1) return;
        const float leaves = glm::dot(other.ahead, one.ahead);
        const float push = engine::Clamp01((Touching - apart) / (Touching - Pushing));
        room.shove -= Vector3(to.x, 0, to.z) * (push / std::max(apart, 0.01f));
        if (leaves < 0) room.shove += right * push; // past each other, also where a thing leaves little room
        const float ahead = glm::dot(to, one.ahead), beside = glm::dot(to, right);
        const bool isBeside = std::abs(ahead) < Body;
        if ((ahead <= 0 && !isBeside) || std::abs(beside) > Shoulders) return;
        if (leaves < 0 && other.speed > Slow && other.ways)
            room.right = Shoulders, meetsAnother = true; // both keep to the right
        else if (!meetsAnother && (isBeside || leaves * other.speed < speed))
        {
            // Round whoever stands at the edge of the pavement there is one way only.
            const float stands = one.side + one.aside + beside;
            const bool goesLeft = beside > 0 ? stands - Shoulders > -Edge - Body : stands + Shoulders > Edge + Body;
            room.right = goesLeft ? -Shoulders : Shoulders;
        }
        if (ahead > 0 && ahead < Arm)
            room.speed = std::min(room.speed, std::max(leaves * other.speed, leaves > 0 ? 0 : speed * Squeeze));
    };
    const float x = one.position.x;
    for (size_t i = place; i-- > 0 && walkers[i]->position.x > x - Early;) meet(*walkers[i]);
    for (size_t i = place + 1; i < walkers.size() && walkers[i]->position.x < x + Early; ++i) meet(*walkers[i]);
    return room;
}

void Walking::Move(Walker& one, size_t place) const
{
    constexpr float Sidestep = 0.7f, Shove = 0.7f; // metres per second
    const bool walks = one.doing == Doing::Walks, isShutOut = walks && WaitsAtBarrier(one);
    const float wish = !walks ? 0 : one.hurries > 0 ? one.pace * Hurry : one.pace;
    const Room room = RoomFor(one, place, wish);

    one.aside = MoveToward(one.aside, one.obstacle != 0 ? one.obstacle : room.right, Sidestep * delta);
    Walker::Place goal = one.Ahead(Sight);
    const auto target = [&] { return goal.point + RightOf(goal.way) * Clamp(one.side + one.aside, -Edge, Edge); };
    // Inside a sharp corner it lies so near that two who meet there would push each other away from it for good.
    if (glm::distance(target(), one.position) < Sight / 2) goal = one.Ahead(2 * Sight);
    const Vector3 to = walks ? Level(target() - one.position) : Level(goal.way);
    one.ahead = Turned(one.ahead, to, Turning * delta);

    const float straight = Clamp(glm::dot(one.ahead, to), 0.2f, 1.0f); // slower round corners
    const bool stands = one.isBlocked || isShutOut || (walks && LetsCarPass(one));
    one.speed = MoveToward(one.speed, stands ? 0 : room.speed * straight, Gait * delta);
    one.position += one.ahead * (one.speed * delta) + room.shove * (Shove * delta);

    const Walker::Place here = one.Ahead(0);
    one.at = std::max(one.at + glm::dot(one.position - here.point, Level(here.way)), 0.0f);
    const Walkway& way = one.Way();
    const float along = one.isBack ? way.line.Length() - one.at : one.at;
    constexpr float Ramp = 0.3f;
    const float down = way.IsOverRoad() ? std::min(along - way.kerb, way.farKerb - along) / Ramp : 0;
    one.position.y = here.point.y - city::KerbHeight * engine::Clamp01(down);

    one.waited = one.speed > Slow || isShutOut ? 0 : one.waited + delta;
    if (one.waited > (walks ? Blocked : Patience)) return one.TurnRound();
    const float rest = way.line.Length() - one.at;
    if (rest > Sight) return;
    // The next way begins once the corner is passed, on whichever side.
    const Walker::Place corner = one.Ahead(rest + 0.01f);
    const float passed = glm::dot(one.position - corner.point, Level(corner.way));
    if (rest > 0 && passed < 0) return;
    one.at = std::max(passed, 0.0f);
    one.way = one.next;
    one.isBack = one.isNextBack;
    one.mayCross = false;
    one.ChooseNext();
}

}

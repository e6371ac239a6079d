// What drivers make of cars that are driven from outside, such as the player's, and of things in the street: where one will go,
// whether it waits or is in the way, and how to keep off it.

#include "traffic/driving/drivers.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float Firmly = 3.5f; // metres per second squared, for whoever is in a narrow place already

// Whether the line from side to side through the middle of a car, `half` metres each way, meets the guest.
bool Meets(const Guest& guest, Vector3 middle, Vector3 right, float half, float margin)
{
    const float moves = guest.speed * 0.3f; // metres to the middle of where it soon will be
    const Vector3 to = middle - guest.position - guest.way * moves;
    if (std::abs(to.y) > 3) return false;
    float from = -half, till = half;
    for (const auto& [axis, reach] : {std::pair(guest.way, guest.form.length / 2 + moves + margin),
                                      std::pair(RightOf(guest.way), guest.form.width / 2 + margin)})
    {
        const float at = glm::dot(to, axis), slope = glm::dot(right, axis);
        if (std::abs(slope) < 0.001f)
        {
            if (std::abs(at) > reach) return false;
            continue;
        }
        const float a = (-reach - at) / slope, b = (reach - at) / slope;
        from = std::max(from, std::min(a, b));
        till = std::min(till, std::max(a, b));
    }
    return from <= till;
}
}

// Their rectangles, seen from above.
bool Drivers::Touches(const Guest& guest, const Place& place, const CarForm& form, float margin)
{
    const float moves = guest.speed * 0.3f; // as above
    const Vector3 apart = place.position - guest.position - guest.way * moves;
    if (std::abs(apart.y) > 3) return false;
    const Vector3 way = place.rotation * engine::Forward;
    const std::pair<Vector3, float> sides[] = {{guest.way, guest.form.length / 2 + moves},
                                               {RightOf(guest.way), guest.form.width / 2},
                                               {way, form.length / 2},
                                               {RightOf(way), form.width / 2}};
    return std::ranges::all_of(sides, [&](const auto& axis) {
        float reach = margin;
        for (const auto& [side, half] : sides) reach += half * std::abs(glm::dot(axis.first, side));
        return std::abs(glm::dot(apart, axis.first)) < reach;
    });
}

// As long as it is on the move, or about to: later, others drive around it.
Guest Guest::WithRoomBehind() const
{
    constexpr float ToPark = 5, Ahead = 1.5f; // metres; seconds
    Guest longer = *this;
    const float room = std::max(mayBackUp && !isInTheWay ? ToPark : 0, backs * Ahead);
    longer.position -= way * room / 2.0f;
    longer.form.length += room;
    return longer;
}

const Guest* Drivers::Player() const
{
    const auto player = std::ranges::find(guests, false, &Guest::isThing);
    return player == guests.end() ? nullptr : &*player;
}

void Drivers::Announce(Guest& guest)
{
    guest.stood = guest.speed < 0.3f ? guest.stood + Tick : 0;
    const float patience = guest.mayBackUp ? 10 : 4; // seconds
    guest.place = facts.roads.NearestLane(guest.position, guest.way, 5);
    const bool isIdle = guest.stood > 0 && guest.backs < 0.3f && !HasReasonToStand(guest);
    guest.idle = isIdle ? guest.idle + Tick : 0;
    guest.isInTheWay = guest.canBePassed && (guest.isThing ? guest.speed < 0.3f : guest.idle > patience);
    FeelHits(guest);
    guest.was = guest.speed;
    guest.hasTurn = std::max(guest.hasTurn - Tick, 0.0f);
    if (guest.place && guest.isThing && guest.speed > 0.5f) GiveTurn(guest.place); // such as a van that was let in
    if (!guest.place || guest.isThing) return;
    const Lane& lane = LaneOf(guest.place.lane);
    const float half = guest.form.length / 2, left = lane.line.Length() - guest.place.distance - half;
    constexpr float SetsOff = 4; // seconds, for which they go on to stand as the player moves
    guest.letIn = IsToBeLetIn(guest) ? SetsOff : std::max(guest.letIn - Tick, 0.0f);
    if (lane.junction != None && guest.isInTheWay) return; // they look where it stands, and drive around it
    const bool waitsToTurn = guest.indicates < 0 && lane.rule == Rule::Free && guest.idle == 0;
    const LanePlace place = lane.junction != None ? SignalledPlace(guest) : guest.place;
    if (lane.junction != None)
        junctions[lane.junction].uses.insert(junctions[lane.junction].uses.begin(),
                                             {None, place.lane, guest.form.length, place.distance - half, Never});
    else if (guest.letIn > 0 ||
             ((guest.stood < SetsOffWithin || waitsToTurn || TurnsGreen(guest.place.lane, time - SetsOffWithin, time) ||
               TurnsGreen(guest.place.lane, time, time + SetsOffWithin)) &&
              SecondsFor(left, guest.speed, 2, facts.LimitAt(guest.place.lane, guest.place.distance)) < 8))
        // Others go ahead of a player's car that has stood for long, and not of one that has just set off.
        for (int way : lane.next)
            if (FitsSignal(guest, way))
                junctions[LaneOf(way).junction].approaches.push_back({None, way, left, guest.speed});
    if (!crossings) return;
    const float start = -place.distance - half;
    bool isBeforePeople = HeedPeople(guest, place.lane, start);
    if (const Lane& way = LaneOf(place.lane); way.junction != None && !way.next.empty())
        isBeforePeople |=
            HeedPeople(guest, way.next[0], start + facts.Length(place.lane)); // whom it lets go first as it turns
    guest.letsWalk = isBeforePeople && guest.stood > 0 ? guest.letsWalk + Tick : 0;
}

// `start`: metres from its front to the beginning of the lane. True where people cross right before it.
bool Drivers::HeedPeople(const Guest& guest, int lane, float start)
{
    bool isBeforePeople = false;
    for (const CrossingAhead& ahead : facts.crossings[lane])
    {
        const float toStripes = start + ahead.stripes.from;
        if (start + ahead.stripes.to + guest.form.length < 0) continue;
        const bool letsGo =
            facts.roads.crossings[ahead.crossing].hasStripes && BrakingFor(toStripes, guest.speed) < Firm;
        float& next = (*crossings)[ahead.crossing].nextCar;
        constexpr float Edge = 1.2f, Near = 8; // metres: people walk past the nose of a car that has stopped there
        if (toStripes > -Edge && toStripes < Near && (*crossings)[ahead.crossing].people != 0)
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

bool Drivers::FitsSignal(const Guest& guest, int way) const
{
    return guest.indicates == 0 || (guest.indicates < 0) == (LaneOf(way).turn == Turn::Left);
}

// The ways through a junction lie on each other where they begin.
LanePlace Drivers::SignalledPlace(const Guest& guest) const
{
    constexpr float Apart = 1.5f; // metres
    if (FitsSignal(guest, guest.place.lane)) return guest.place;
    for (int way : LaneOf(LaneOf(guest.place.lane).before[0]).next)
        if (const auto near = LaneOf(way).line.NearestTo(guest.position);
            FitsSignal(guest, way) && near.apart < guest.place.apart + Apart)
            return {way, near.distance, near.apart};
    return guest.place;
}

// A player who has waited for a gap: others stop, until it is clear that the car won't go.
bool Drivers::IsToBeLetIn(const Guest& guest) const
{
    constexpr float Near = 6, Round = 30, Turn = 22, Longest = 60; // metres, seconds
    constexpr float Green = 3; // seconds; at lights, for whoever turns left and doesn't wait in the middle
    const Lane& lane = LaneOf(guest.place.lane);
    const float left = lane.stopLine - guest.place.distance - guest.form.length / 2;
    if (lane.rule == Rule::Free || left > Near || guest.stood > Longest) return false;
    if (lane.rule != Rule::Lights) return std::fmod(guest.stood, Round) > Round - Turn;
    return guest.indicates < 0 && guest.stood > Green && !IsRed(lane.next[0]) &&
           !TurnsGreen(guest.place.lane, time - Green, time);
}

bool Drivers::HasReasonToStand(const Guest& guest) const
{
    constexpr float Ahead = 20; // metres
    constexpr float Looks = 12, Waits = 40,
                    Red = 60; // seconds that it may take: until a way is free, for others, at lights
    if (!guest.place) return false;
    const Lane& lane = LaneOf(guest.place.lane);
    const float front = guest.place.distance + guest.form.length / 2, left = lane.line.Length() - front;
    const bool turnsLeft = guest.indicates < 0; // and lets those from the front go first, also on a main road
    const bool isAtJunction = lane.junction != None || (left < Ahead && (lane.rule != Rule::Free || turnsLeft));
    if (isAtJunction && guest.stood < (turnsLeft ? Waits : Looks)) return true;
    if (guest.stood > Red) return false;
    if (left < Ahead && lane.rule == Rule::Lights)
        if (const Lane& way = LaneOf(lane.next[0]);
            facts.roads.SignalAt(way.junction, way.signal, time) != Signal::Green)
            return true;
    if (guest.stood > Waits) return false;
    const auto isAhead = [&](const Guest& other) {
        for (float ahead = guest.form.length / 2; ahead < Ahead; ahead += 1)
            if (IsWithin(other, guest.position + guest.way * ahead, guest.form)) return true;
        return false;
    };
    if (std::ranges::any_of(closures, isAhead)) return true;
    // One that turns off there may let people cross.
    const int junction = lane.junction != None || lane.next.empty() ? lane.junction : LaneOf(lane.next[0]).junction;
    if (isAtJunction && junction != None && std::ranges::any_of(junctions[junction].uses, [&](const Use& use) {
            return use.car != None && isAhead(AsGuest(use.car));
        }))
        return true;
    for (int other = lanes[guest.place.lane].last; other != None; other = cars[other].ahead)
        if (cars[other].at > front && cars[other].at < front + Ahead && !cars[other].bow.IsThere()) return true;
    return std::ranges::any_of(facts.crossings[guest.place.lane], [&](const CrossingAhead& ahead) {
        return ahead.stripes.to > front && ahead.stripes.from < front + Ahead && crossings &&
               (*crossings)[ahead.crossing].people != 0;
    });
}

// ---- How drivers keep off them

// The player comes towards the car, on its lane, around something that stands in his own: metres to where he is back there.
// Below 0: he needs room that the car has taken.
std::optional<float> Drivers::LeftForPlayer(const Driver& driver) const
{
    constexpr float Aside = 1, Near = 15, Back = 9; // metres: from his lane; to that thing; behind it, and his length
    const Guest* player = Player();
    if (!player || driver.bow.IsThere() || player->place.apart < Aside) return {};
    const int lane = player->place.lane;
    if (lane == None || facts.Beside(lane, true).lane != driver.lane || LaneOf(lane).left == driver.lane) return {};
    float until = -Never;
    for (const Guest& thing : guests)
        if (thing.isThing && thing.isInTheWay && thing.place.lane == lane)
            if (const float half = thing.form.length / 2;
                std::abs(thing.place.distance - player->place.distance) < half + Near)
                until = std::max(until, thing.place.distance + half + Back + player->form.length);
    if (until < 0 || facts.PlaceBeside(lane, player->place.distance, driver.lane) < driver.at) return {};
    return facts.PlaceBeside(lane, until, driver.lane) - driver.at - driver.form.length / 2;
}

// Whoever has to wait for one that parks does so before the spot: beside it, he would be in the way of the next try. Below 0: he
// is there already.
float Drivers::LeftToSpot(const Driver& driver, const Guest& guest) const
{
    constexpr float Near = 12, Swings = 3; // metres
    if (!guest.mayBackUp || glm::distance(guest.position, guest.spot) > Near) return Never;
    const Place place = PlaceOf(driver, 0);
    return glm::dot(guest.spot - place.position, place.rotation * engine::Forward) -
           (driver.form.length + Bay::Length) / 2 - Swings;
}

// Guests may stand across: what counts is whether they are on the way.
void Drivers::HeedGuests(Driver& driver, float reach, Wish& wish) const
{
    const float learner = 2 + driver.form.Longer(),
                room = 5 + driver.form.Longer(); // metres more, to get past the player's car
    driver.free = std::numeric_limits<float>::infinity();
    HeedClosures(driver, reach, wish);
    if (guests.empty()) return;
    if (const auto left = LeftForPlayer(driver)) wish.Heed(std::max(StopAt(driver, *left), -Firmly), Reason::Player);
    reach = std::clamp(reach, 45.0f, 60.0f); // over a junction
    const Vector3 front = PointOf(driver, driver.form.length / 2), tail = PointOf(driver, -driver.form.length / 2);
    const Vector3 along = engine::Normalized(front - tail);
    for (const Guest& each : guests)
    {
        const bool follows = glm::dot(each.position - tail, along) < 0 && glm::dot(each.way, along) > 0.7f;
        if (follows || glm::distance(front, each.position) > reach + 10) continue;
        // Whoever drives around it goes on, and whoever is beside it already, as long as it stands.
        const Guest longer = each.WithRoomBehind();
        const bool passes = each.backs < 0.3f && (driver.bow.IsThere() ||
                                                  Meets(longer, front, RightOf(along), driver.form.width / 2, Margin));
        const Guest& guest = passes ? each : longer;
        // Whoever was touched from the side or from behind gets away from there.
        constexpr float Scrape = 0.15f; // metres
        const bool isBeside =
            driver.pushed > 0 && !guest.isThing && Touches(guest, PlaceOf(driver, 0), driver.form, Close);
        // Metres from its nose to the guest's middle, where they may meet; around it, all of the car counts.
        const float near = driver.bow.IsThere() || isBeside
                               ? driver.form.length + guest.form.length + guest.speed
                               : (guest.form.length + guest.form.width + driver.form.width) / 2 + guest.speed + 1;
        // Between two steps the corner of one that stands across can hide, so whoever is beside it already may graze it.
        constexpr float Step = 0.25f, Graze = 0.05f, Beside = 1.5f; // metres
        const float half = (std::abs(glm::dot(guest.way, along)) * guest.form.length +
                            std::abs(glm::dot(guest.way, RightOf(along))) * guest.form.width) /
                           2;
        const float beside = Beside + (glm::dot(front - guest.position, along) > -half ? 2 * half : 0);
        for (float ahead = 0; ahead < reach; ahead += Step)
        {
            const Vector3 here = PointOf(driver, driver.form.length / 2 + ahead);
            if (const float apart = glm::distance(here, guest.position); apart > near + 1)
            {
                ahead += std::floor(apart - near) - Step;
                continue;
            }
            const Vector3 next = PointOf(driver, driver.form.length / 2 + ahead + Step),
                          way = engine::Normalized(next - here);
            const bool meets = driver.bow.IsThere() // it was checked whether there is room
                                   ? Touches(guest, PlaceOf(driver, ahead), driver.form, 0)
                                   : isBeside ? Touches(guest, PlaceOf(driver, ahead), driver.form, -Scrape)
                                              : Meets(guest, here, RightOf(way), driver.form.width / 2,
                                                      ahead < beside ? Graze : Margin);
            if (!meets) continue;
            if (guest.stood > 0) driver.free = std::min(driver.free, ahead + guest.form.length - each.form.length);
            if (ahead > wish.room) break;
            wish.room = ahead;
            const float swings =
                guest.form.Longer() * std::abs(glm::dot(guest.way, RightOf(way))); // until it is straight
            const float keeps = (guest.isInTheWay && !driver.bow.IsThere() ? room : learner) + swings;
            const bool presses = driver.isUrgent && !guest.isThing; // with a siren; things don't make way
            const float left = driver.bow.IsThere() ? Never : LeftToSpot(driver, each);
            wish.Heed(Follow(driver, presses ? ahead * 1.8f : std::min(ahead - keeps, left),
                             std::max(guest.speed * glm::dot(guest.way, way), 0.0f)),
                      Reason::Player);
            break;
        }
    }
}

// A car that the guest has driven into stands there for a while: once, however long it is pushed on.
void Drivers::FeelHits(const Guest& guest)
{
    constexpr float Shock = 3, Apart = 20; // seconds
    const float speed = std::max(guest.speed, guest.was);
    if (speed < 1) return;
    for (int i = 0; i < std::ssize(cars); ++i)
    {
        Driver& driver = cars[i];
        if (driver.lane == None) continue;
        const Place place = PlaceOf(i);
        if (glm::distance(place.position, guest.position) > (driver.form.length + guest.form.length) / 2 + 1) continue;
        // Only what is sure within this step: others follow closely, and brake in time.
        Guest next = guest;
        next.speed = 0;
        next.position += guest.way * speed * Tick - place.rotation * engine::Forward * driver.speed * Tick;
        if (!Touches(next, place, driver.form, Close)) continue;
        if (std::exchange(driver.pushed, Apart) == 0) driver.shaken = Shock;
    }
}

}

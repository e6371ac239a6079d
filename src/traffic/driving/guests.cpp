#include "traffic/driving/guests.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
// Seconds until a player is passed who stands there for no reason, or to park.
constexpr float Idle = 4, IdleToPark = 10;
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

// As long as it is on the move, or about to: later, others drive around it.
Guest WithRoomBehind(const Guest& guest)
{
    constexpr float ToPark = 5, Ahead = 1.5f; // metres; seconds
    Guest longer = guest;
    const float room = std::max(guest.mayBackUp && !guest.isInTheWay ? ToPark : 0, guest.backs * Ahead);
    longer.position -= guest.way * room / 2.0f;
    longer.form.length += room;
    return longer;
}
}

void Guests::LookAt(Guest& guest)
{
    guest.stood = guest.speed < 0.3f ? guest.stood + Tick : 0;
    guest.place = facts.roads.NearestLane(guest.position, guest.way, 5);
    guest.hasMadeWay = !guest.isThing && IsAside(guest);
    const bool isIdle = guest.stood > 0 && guest.backs < 0.3f && !HasReasonToStand(guest);
    guest.idle = isIdle ? guest.idle + Tick : 0;
    guest.isInTheWay =
        guest.canBePassed && (guest.isThing ? guest.speed < 0.3f : guest.idle > (guest.mayBackUp ? IdleToPark : Idle));
    FeelHits(guest);
    guest.was = guest.speed;
    guest.hasTurn = std::max(guest.hasTurn - Tick, 0.0f);
    if (guest.place && guest.isThing && guest.speed > 0.5f) GiveTurn(guest.place); // such as a van that was let in
    if (guest.place && !guest.isThing)
        guest.letIn = IsToBeLetIn(guest) ? Guest::SetsOff : std::max(guest.letIn - Tick, 0.0f);
}

// Nearer to the edge than one drives anyway, and slowly: at full speed a car also sways there. How many metres that are depends on
// how wide the car is.
bool Guests::IsAside(const Guest& guest) const
{
    constexpr float Share = 0.35f;           // of the way from the middle to the edge
    constexpr float Slow = 9, Slowed = 0.6f; // metres per second; of what is allowed
    if (!guest.place || guest.speed > std::max(Slow, Slowed * facts.LimitAt(guest.place.lane, guest.place.distance)))
        return false;
    const Lane& lane = LaneOf(guest.place.lane);
    return lane.line.NearestTo(guest.position).right > Share * (lane.width - guest.form.width) / 2;
}

// Like a zip: the player is next, and then another one from the lane that ends.
void Guests::GiveTurn(const LanePlace& place)
{
    constexpr float Near = 30, Turn = 10; // metres, seconds
    for (Guest& guest : Own())
        if (const float ahead = place.distance - guest.place.distance;
            !guest.isThing && guest.place.lane == place.lane && ahead > 0 && ahead < Near)
            guest.hasTurn = Turn;
}

// A player who has waited for a gap: others stop, until it is clear that the car won't go.
bool Guests::IsToBeLetIn(const Guest& guest) const
{
    constexpr float Near = 6, Round = 30, Turn = 22, Longest = 60; // metres, seconds
    constexpr float Green = 3; // seconds; at lights, for whoever turns left and doesn't wait in the middle
    const Lane& lane = LaneOf(guest.place.lane);
    const float toGo = lane.stopLine - guest.place.distance - guest.form.length / 2;
    if (lane.rule == Rule::Free || toGo > Near || guest.stood > Longest) return false;
    // It has gone, and somebody stops it on its way.
    const bool standsAgain = guest.letIn > 0 && guest.stood > 0 && guest.stood < Green;
    if (lane.rule != Rule::Lights) return standsAgain || std::fmod(guest.stood, Round) > Round - Turn;
    return guest.indicates < 0 && (standsAgain || guest.stood > Green) && !IsRed(lane.next[0]) &&
           (guest.letIn > 0 || !TurnsGreen(guest.place.lane, time - Green, time)); // or it only stays green for him
}

bool Guests::HasReasonToStand(const Guest& guest) const
{
    constexpr float Ahead = 20; // metres
    // Seconds that it may take: until a way is free, for others, at lights.
    constexpr float Looks = 12, Waits = 40, Red = 60;
    if (!guest.place) return false;
    const Lane& lane = LaneOf(guest.place.lane);
    const float front = guest.place.distance + guest.form.length / 2, toGo = lane.line.Length() - front;
    const bool turnsLeft = guest.indicates < 0; // and lets those from the front go first, also on a main road
    const bool isAtJunction = lane.junction != None || (toGo < Ahead && (lane.rule != Rule::Free || turnsLeft));
    if (isAtJunction && guest.stood < (turnsLeft ? Waits : Looks)) return true;
    if (guest.stood > Red) return false;
    if (toGo < Ahead && lane.rule == Rule::Lights)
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
        return ahead.stripes.to > front && ahead.stripes.from < front + Ahead && state.crossings &&
               (*state.crossings)[ahead.crossing].people != 0;
    });
}

// ---- How drivers keep off them

// The player comes towards the car, on its lane, around something that stands in his own: metres to where he is back there.
// Below 0: he needs room that the car has taken.
std::optional<float> Guests::RoomForPlayer(const Driver& driver) const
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
float Guests::WayToSpot(const Driver& driver, const Guest& guest) const
{
    constexpr float Near = 12, Swings = 3; // metres
    if (!guest.mayBackUp || glm::distance(guest.position, guest.spot) > Near) return Never;
    const Place place = PlaceOf(driver, 0);
    return glm::dot(guest.spot - place.position, place.rotation * engine::Forward) -
           (driver.form.length + Bay::Length) / 2 - Swings;
}

void Guests::HeedAll(int number, float reach, Wish& wish)
{
    const Driver& driver = cars[number];
    float& free = Own(number).free;
    if (const auto toGo = RoomForPlayer(driver)) wish.Heed(std::max(StopAt(driver, *toGo), -Firmly), Reason::Player);
    reach = std::clamp(reach, 45.0f, 60.0f); // over a junction
    const Vector3 front = PointOf(driver, driver.form.length / 2), tail = PointOf(driver, -driver.form.length / 2);
    const Vector3 along = engine::Normalized(front - tail);
    for (const Guest& each : guests)
    {
        const bool follows = glm::dot(each.position - tail, along) < 0 && glm::dot(each.way, along) > 0.7f;
        if (follows || glm::distance(front, each.position) > reach + 10) continue;
        // Whoever drives around it goes on, and whoever is beside it already, as long as it stands.
        const Guest longer = WithRoomBehind(each);
        const bool passes = each.backs < 0.3f && (driver.bow.IsThere() ||
                                                  Meets(longer, front, RightOf(along), driver.form.width / 2, Margin));
        const Guest& guest = passes ? each : longer;
        const auto [ahead, way] = FindOnWay(driver, guest, front, along, reach);
        if (ahead == Never) continue;
        if (guest.stood > 0) free = std::min(free, ahead + guest.form.length - each.form.length);
        if (ahead > wish.room) continue;
        wish.room = ahead;
        // With a siren; things don't make way. To get past, it may need room to turn out.
        const bool presses = driver.isUrgent && !guest.isThing && driver.backs == 0;
        const float toGo = driver.bow.IsThere() ? Never : WayToSpot(driver, each);
        wish.Heed(Follow(driver, presses ? ahead * 1.8f : std::min(ahead - KeepsFrom(driver, guest, way), toGo),
                         std::max(guest.speed * glm::dot(guest.way, way), 0.0f)),
                  Reason::Player);
    }
}

// Where the car would meet the guest. It may stand across: what counts is whether it is on the way.
Guests::Encounter Guests::FindOnWay(const Driver& driver, const Guest& guest, Vector3 front, Vector3 along,
                                    float reach) const
{
    // Whoever was touched from the side or from behind gets away from there.
    constexpr float Scrape = 0.15f; // metres
    const bool isBeside = driver.pushed > 0 && !guest.isThing && Touches(guest, PlaceOf(driver, 0), driver.form, Close);
    // Metres from its nose to the guest's middle, where they may meet; around it, all of the car counts.
    const float near = driver.bow.IsThere() || isBeside
                           ? driver.form.length + guest.form.length + guest.speed
                           : (guest.form.length + guest.form.width + driver.form.width) / 2 + guest.speed + 1;
    // Between two steps the corner of one that stands across can hide, so whoever is beside it already may graze it.
    constexpr float Step = 0.25f, Graze = 0.05f, Beside = 1.5f; // metres
    const float half = HalfAlong(guest, along);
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
        const bool meets =
            driver.bow.IsThere() // it was checked whether there is room
                ? Touches(guest, PlaceOf(driver, ahead), driver.form, 0)
                : isBeside ? Touches(guest, PlaceOf(driver, ahead), driver.form, -Scrape)
                           : Meets(guest, here, RightOf(way), driver.form.width / 2, ahead < beside ? Graze : Margin);
        if (meets) return {ahead, way};
    }
    return {};
}

// Metres more than to another car, so that there is room to get past.
float Guests::KeepsFrom(const Driver& driver, const Guest& guest, Vector3 way) const
{
    constexpr float Learner = 2, ToTurnOut = 5;                                             // metres
    const float swings = guest.form.Longer() * std::abs(glm::dot(guest.way, RightOf(way))); // until it is straight
    return (guest.isInTheWay && !driver.bow.IsThere() ? ToTurnOut : Learner) + driver.form.Longer() + swings;
}

// A car that the guest has driven into stands there for a while: once, however long it is pushed on.
void Guests::FeelHits(const Guest& guest)
{
    constexpr float Shock = 3, Apart = 20; // seconds
    const float speed = std::max(guest.speed, guest.was);
    if (speed < 1) return;
    for (int i = 0; i < std::ssize(cars); ++i)
    {
        const Driver& driver = cars[i];
        if (driver.lane == None) continue;
        const Place place = PlaceOf(i);
        if (glm::distance(place.position, guest.position) > (driver.form.length + guest.form.length) / 2 + 1) continue;
        // Only what is sure within this step: others follow closely, and brake in time.
        Guest next = guest;
        next.speed = 0;
        next.position += guest.way * speed * Tick - place.rotation * engine::Forward * driver.speed * Tick;
        if (!Touches(next, place, driver.form, Close)) continue;
        if (std::exchange(Own(i).pushed, Apart) == 0) Own(i).shaken = Shock;
    }
}

}

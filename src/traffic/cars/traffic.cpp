#include "traffic/cars/traffic.h"

#include "engine/core/random.h"
#include "engine/render/camera.h"
#include "traffic/cars/ai_behaviour.h"
#include "traffic/cars/slot_paint.h"
#include "traffic/driving/bus_lane.h"
#include "traffic/driving/quiet_street.h"

SCENE_FIELDS(Traffic, cars, seed, horizon, bodies)
SCENE_NEEDS(Traffic, bodies)

namespace
{
// Metres from the player.
constexpr float Doorstep = 30; // empty when the player's car comes
constexpr float Leap = 6;      // in one step: the player's car has been put somewhere else
}

void Traffic::OnFixedStep()
{
    CityDrivers& city = CityDrivers::Get();
    if (city.Drivers() != drivers)
    {
        OnDisable();
        drivers = city.Drivers();
        if (drivers) Begin();
    }
    if (!drivers || std::exchange(steps, city.Steps()) == city.Steps()) return;
    const Vector3 before = std::exchange(player, CityDrivers::Focus());
    const bool hasCome = !std::exchange(isPlayerThere, drivers->Player() != nullptr) && isPlayerThere;
    if (hasCome || glm::distance(before, player) > Leap) SendAway({&player, 1}, Doorstep / 2);
    LetTurnBack();
    ShowNear();
    SendPolice();
}

// Now and then, one of those that the player can see is on its way to a call.
void Traffic::SendPolice()
{
    constexpr uint64_t Every = 2400, Long = 350, Stuck = 200; // steps
    const uint64_t since = steps % Every;
    if (since == 0)
        for (const Member& member : members)
            if (isPolice[member.body] && member.isShown) onDuty = member.number;
    if (onDuty == city::None) return;
    const traffic::Driver& driver = drivers->cars[onDuty];
    // Where nobody can help it on, those who have made way would wait for it, and it for one of them.
    const bool isStuck = since > Stuck && driver.stood > Stuck * traffic::Drivers::Tick;
    const bool isOnCall = since < Long || driver.pulled != 0; // gets past the last one first
    drivers->OrdersFor(onDuty).isUrgent = isOnCall && !isStuck;
    constexpr float Patience = 4; // seconds, in which a driver notices the siren and finds room
    const bool isBlocked = driver.reason == traffic::Reason::Player && driver.speed < 1 && CouldMakeWay();
    blocked = isBlocked ? blocked + traffic::Drivers::Tick : 0;
    if (driver.isUrgent && blocked > Patience && !std::exchange(hasFined, true))
        AIBehaviour::FinePlayer(LocalisableText::CreateLocalised("Rules.Emergency"));
    if (!driver.isUrgent) onDuty = city::None, hasFined = false;
}

// One who waits himself, for people, cars, trams or at a junction, may go on to wait; and so may one who has made way.
bool Traffic::CouldMakeWay() const
{
    constexpr float AtJunction = 20; // metres before it
    const traffic::Guest* guest = drivers->Player();
    if (!guest || !guest->place || guest->idle == 0 || guest->hasMadeWay) return false;
    return drivers->facts.Length(guest->place.lane) - guest->place.distance > AtJunction;
}

void Traffic::OnDisable()
{
    if (drivers && drivers == CityDrivers::Get().Drivers())
        for (const Member& member : members) CityDrivers::Get().Remove(member.number);
    drivers = nullptr;
    onDuty = city::None;
    members.clear();
    idle.clear();
    if (group) group->Destroy();
}

void Traffic::Begin()
{
    std::erase(bodies, nullptr);
    forms.clear();
    isPolice.clear();
    for (const Ref<Object>& body : bodies)
    {
        forms.push_back(CityDrivers::FormOf(*body));
        isPolice.push_back(body->name.ends_with("Police"));
    }
    idle.resize(bodies.size());
    group = CreateObject("Cars");
    player = CityDrivers::Focus();
    drivers->SetSeed(seed == 0 ? random::Shared().Below(0) : static_cast<uint64_t>(seed));
    drivers->quiet = QuietStreet::Lanes();
    drivers->busLanes = BusLane::All();
    for (int i = 0; i < cars && !bodies.empty(); ++i) Put(static_cast<int>(drivers->Chance(bodies.size())), Doorstep);
    ShowNear();
}

// Anywhere in the city, but not near the player.
bool Traffic::Put(int body, float away)
{
    const city::RoadGraph& roads = drivers->facts.roads;
    float longest = 0;
    for (int lane = 0; lane < std::ssize(roads.lanes); ++lane) longest = std::max(longest, drivers->facts.Length(lane));
    for (int tries = 0; tries < 2000; ++tries)
    {
        const int lane = static_cast<int>(drivers->Chance(roads.lanes.size()));
        const float at = longest * static_cast<float>(drivers->Chance(1 << 16)) / (1 << 16);
        if (roads.lanes[lane].isTram || at > drivers->facts.Length(lane)) continue; // long lanes get more
        if (std::ranges::count(drivers->quiet, lane) || drivers->IsClosedTo({}, lane, at)) continue;
        if (glm::distance(roads.PositionOf({lane, at}), player) < away) continue;
        const int number = drivers->Add(forms[body], {lane, at});
        if (number == city::None) continue;
        members.push_back({number, body});
        drivers->OrdersFor(number).isBus = bodies[body]->name.ends_with("Bus");
        return true;
    }
    return false;
}

void Traffic::MakeRoom(std::span<const Vector3> places, float metres)
{
    for (Traffic* traffic : FindComponents<Traffic>())
        if (traffic->drivers) traffic->SendAway(places, metres);
}

void Traffic::Bring(const city::LanePlace& place, float speed)
{
    const Ref<Traffic> traffic = FindComponent<Traffic>();
    if (!traffic || !traffic->drivers) return;
    const auto unseen = std::ranges::find(traffic->members, false, &Member::isShown);
    if (unseen == traffic->members.end()) return;
    const int number = traffic->drivers->Add(traffic->forms[unseen->body], place, speed);
    if (number == city::None) return;
    CityDrivers::Get().Remove(std::exchange(unseen->number, number));
}

void Traffic::SendAway(std::span<const Vector3> places, float metres)
{
    for (size_t i = members.size(); i-- > 0;)
    {
        const Vector3 position = drivers->PlaceOf(members[i].number).position;
        if (std::ranges::any_of(places, [&](Vector3 place) { return glm::distance(position, place) < metres; }))
            PutElsewhere(i);
    }
}

void Traffic::PutElsewhere(size_t which)
{
    const Member member = members[which];
    if (member.isShown) Hide(member.number, member.body);
    if (member.number == onDuty) onDuty = city::None;
    CityDrivers::Get().Remove(member.number);
    members.erase(members.begin() + static_cast<ptrdiff_t>(which));
    Put(member.body, horizon);
}

// Behind the player's car in a narrow street, say: cars that find no way past have turned back when the player looks again.
void Traffic::LetTurnBack()
{
    constexpr float Patience = 60; // seconds
    const Camera* camera = Camera::Main();
    for (size_t i = members.size(); i-- > 0;)
    {
        const traffic::Driver& driver = drivers->cars[members[i].number];
        if (driver.stood < Patience || driver.reason != traffic::Reason::Player) continue;
        const Vector3 place = drivers->PlaceOf(members[i].number).position;
        if (!camera || !camera->Sees({place, Vector3(driver.form.length / 2)})) PutElsewhere(i);
    }
}

// ---- Their objects

void Traffic::ShowNear()
{
    for (Member& member : members)
    {
        const traffic::Driver& driver = drivers->cars[member.number];
        const float distance = glm::distance(drivers->facts.roads.lanes[driver.lane].line.At(driver.at), player);
        if (member.isShown ? distance < horizon + 20 : distance > horizon) continue;
        member.isShown = !member.isShown;
        if (member.isShown)
            Show(member.number, member.body);
        else
            Hide(member.number, member.body);
    }
}

void Traffic::Show(int number, int body)
{
    std::vector<Ref<Object>>& pool = idle[body];
    if (pool.empty()) pool.push_back(Instantiate(*bodies[body], group, [](Object& car) { car.SetActive(false); }));
    Object& car = *pool.back();
    pool.pop_back();
    car.SetActive(true);
    CityDrivers::Get().Attach(number, car);
    // It keeps its colour when it comes again.
    auto* paint = car.GetInChildren<SlotPaint>();
    if (!paint) return;
    if (!paint->body) paint->body = car.Get<MeshRenderer>();
    paint->SwitchColor(number % paint->ColorCount());
}

void Traffic::Hide(int number, int body)
{
    Object& car = *CityDrivers::Get().CarOf(number);
    CityDrivers::Get().Detach(number);
    car.SetActive(false);
    idle[body].emplace_back(car);
}

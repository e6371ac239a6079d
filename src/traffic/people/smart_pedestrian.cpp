#include "traffic/people/smart_pedestrian.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "guidance/people_ahead.h"
#include "traffic/crossing_use.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/driving/closed_road.h"
#include "traffic/people/bustle.h"
#include "traffic/people/move_forward.h"
#include "vehicle/characters/character_toggle_mesh.h"
#include "vehicle/characters/person.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(SmartPedestrian, waypointsContainer, currentWaypoint, isTrain)
SCENE_OPERATIONS(SmartPedestrian, SetOff)
ENGINE_SYSTEM(Crowd, 0)

using traffic::Walker, traffic::Walking;

namespace
{
constexpr float Pace = 1.3f;         // metres per second, as the movements have it for a person who is not scaled
constexpr float SolidNear = 30;      // metres from the player's car in which it could hit a person
constexpr float FeelsNear = 75;      // in which one sees whether people walk around things
constexpr float PushedNear = 40;     // in which one sees whether others push them into things
constexpr float Lies = 5, Away = 30; // seconds and metres until a person who was hit is back
}

// ---- One of them

void SmartPedestrian::OnCreate()
{
    if (Owner().tag.empty()) Owner().tag = "Pedestrian";
    anim = Get<Animator>();
    person = Get<Person>();
    body = Get<Collider>();
    scale = Owner().Scale().y;
    if (person)
    {
        person->isLed = true;
        anim->controller = resources::Load<AnimatorController>("People/Pedestrian");
    }
    if (auto* own = Get<MoveForward>())
    {
        walker.pace = own->speed;
        own->SetEnabled(false);
    }
    else if (!walker.ways)
        walker.pace = Pace * scale;
    Crowd::Get().people.push_back(this);
}

// A person who stands beside others of a group stays among them.
void SmartPedestrian::OnStart()
{
    if (walker.ways) return;
    if (const Object* parent = Owner().Parent(); parent && !waypointsContainer)
        for (const Object* beside : parent->Children())
            if (auto* container = beside->Get<WaypointsContainer>()) waypointsContainer = container;
    const auto* round = waypointsContainer ? &waypointsContainer->Round() : nullptr;
    if (!round || round->ways.empty()) return SetEnabled(false);
    const int count = static_cast<int>(round->ways.size());
    const int way = ((currentWaypoint - 1) % count + count) % count;
    const Vector3 here = Owner().Position();
    const auto nearest = round->ways[way].line.NearestTo(here);
    walker.side = nearest.right;
    walker.Enter(*round, way, false, nearest.distance);
    walker.position = here;
    walker.ahead = Owner().Forward();
}

void SmartPedestrian::OnDestroy()
{
    std::vector<SmartPedestrian*>& all = Crowd::Get().people;
    std::erase(all, this);
    if (all.empty()) traffic::ForgetPeople(); // no car waits for people who are gone
}

void SmartPedestrian::ComeBack()
{
    gone = 0;
    walker.Enter(*walker.ways, walker.way, walker.isBack, 0);
    Owner().SetActive(true);
}

void SmartPedestrian::Show(bool on)
{
    isShown = on;
    for (Object* part : Owner().Children()) part->SetActive(on);
    if (anim) anim->SetEnabled(on);
    if (person) person->SetEnabled(on);
    isWalking = false; // an animator begins anew
}

void SmartPedestrian::Follow(float distance, bool canBeHit)
{
    const float sight = walker.ways->roads ? traffic::Bustle::Horizon
                                           : Crowd::Sight; // in the city people appear out of the player's view
    if (const bool on = isTrain || distance < sight; on != isShown) Show(on);
    if (!isShown) return;
    if (const bool solid = canBeHit && distance < SolidNear; body && solid != isSolid)
        body->SetEnabled(isSolid = solid);
    Owner().SetPlace(walker.position, LookRotation(walker.ahead));
    if (!person) return;

    if (const bool walks = walker.speed > 0.1f; walks != isWalking) anim->SetBool("Walk", isWalking = walks);
    anim->speed = isWalking ? walker.speed / (Pace * scale) : 1;
    if (walker.doing == shown) return;
    shown = walker.doing;
    if (shown == Walker::Doing::Looks) anim->SetTrigger("Look");
    if (shown == Walker::Doing::JumpsBack) anim->SetTrigger("JumpBack");
}

// ---- All of them

void Crowd::OnFrameHooks()
{
    const float delta = time::Delta();
    people_ahead::places.clear();
    if (people.empty()) return traffic::ForgetPeople();
    if (delta <= 0) return;
    walking.player.reset();
    if (const auto level = LevelController::Instance(); level && level->myCar)
        if (const RigidBody* car = level->myCar->Get<RigidBody>())
            walking.player = {car->Owner().Position(), car->Velocity(), car->AngularVelocity().y,
                              Normalized(car->Owner().Forward() * Vector3(1, 0, 1))};
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    if (const traffic::Guest* car = drivers ? drivers->Player() : nullptr; car && walking.player) // buses are long
        walking.player->front = std::max(walking.player->front, car->form.length / 2),
        walking.player->side = std::max(walking.player->side, car->form.width / 2);
    const Vector3 focus = CityDrivers::Focus();

    walking.walkers.clear();
    for (SmartPedestrian* one : people)
        if (one->IsRunning() && one->walker.ways)
            walking.walkers.push_back(&one->walker);
        else if (one->walker.ways && one->IsHit() && (one->gone += delta) > Lies &&
                 glm::distance(focus, one->walker.position) > Away)
            one->ComeBack();
    AddPassengers(delta);
    const auto isForWalkers = [](const auto& one) { return one && one->onFoot > 0; };
    walking.isClosed = nullptr; // mostly nothing is, and nobody has to look
    if (std::ranges::any_of(ClosedRoad::All(), isForWalkers)) walking.isClosed = ClosedRoad::IsClosedOnFoot;
    walking.Step(delta, time::Now());
    for (SmartPedestrian* one : people)
    {
        if (!one->IsRunning() || !one->walker.ways) continue;
        if (one->walker.IsOnRoad()) people_ahead::places.push_back(one->walker.position);
        const float distance = glm::distance(focus, one->walker.position);
        if (distance < FeelsNear) Feel(*one);
        if (distance < PushedNear) KeepOffPosts(one->walker);
        one->Follow(distance, walking.IsRunOver(one->walker));
    }
}

// The others make room for them.
void Crowd::AddPassengers(float delta)
{
    constexpr float Standing = 0.1f; // metres per second
    const auto& all = QPTScripts::CharacterToggleMesh::All();
    passengers.resize(all.size());
    for (size_t i = 0; i < all.size(); ++i)
    {
        Walker& one = passengers[i];
        const Vector3 now = all[i]->Owner().Position(), way = now - std::exchange(one.position, now);
        one.speed = glm::length(way) / delta;
        // Facing nowhere while standing: others go round, in place of queueing behind.
        one.ahead = one.speed > Standing ? Normalized({way.x, 0, way.z}) : Vector3(0);
        if (all[i]->IsShown()) walking.walkers.push_back(&one);
    }
}

// What stands on the pavement: benches, bins, a car that was left there.
void Crowd::Feel(SmartPedestrian& one) const
{
    constexpr float Pause = 0.35f, Passing = 2.4f;                                     // seconds
    constexpr float Waist = 0.6f, Body = 0.22f, Far = 2.3f, Step = 0.6f, Close = 0.3f; // metres
    constexpr float Post = 0.5f;                                                       // the same; half of it
    Walker& walker = one.walker;
    one.untilFelt -= time::Delta();
    if (one.untilFelt > 0) return;
    one.untilFelt = Pause;
    const auto hits = physics::SphereCastAll({walker.position + Up * Waist, walker.ahead}, Body, Far);
    const auto thing = std::ranges::find_if(hits, [&](const physics::Hit& hit) {
        if (!hit.collider || hit.collider->Owner().HasTag("Pedestrian")) return false;
        // What touches the walker already may be the house that he comes out of; a post lies before him.
        const Bounds box = hit.collider->WorldBounds();
        const bool isPost = std::max(box.extents.x, box.extents.z) < Post;
        return hit.distance > 0 || (isPost && glm::dot(box.center - walker.position, walker.ahead) > 0);
    });
    const bool isThere = thing != hits.end();
    walker.isBlocked = isThere && thing->distance > 0 && thing->distance < Close;
    if (!isThere)
    {
        one.passes -= Pause;
        if (one.passes <= 0) walker.obstacle = 0;
        return;
    }
    one.passes = Passing;
    if (walker.obstacle != 0 && thing->distance > 0) return; // else the next thing stands on that side
    const Bounds box = thing->collider->WorldBounds();
    const float half = std::max(box.extents.x, box.extents.z);
    const bool isRight = glm::dot(box.center - walker.position, city::RightOf(walker.ahead)) > 0;
    // Between a bin and the kerb there is no way through.
    constexpr float Edge = 0.8f; // metres from the middle of the pavement
    const Walker::Place here = walker.Ahead(0);
    const float stands = glm::dot(box.center - here.point, city::RightOf(here.way));
    const bool hasWay = half > Post || (isRight ? stands - half - Body > -Edge : stands + half + Body < Edge);
    walker.obstacle = isRight == hasWay ? -Step : Step;
}

// Out of signs, mail boxes and whatever else is no larger, by the nearest side: others may have pushed the walker there. Past one
// that he has waited behind, as at a kerb, he steps aside first.
void Crowd::KeepOffPosts(Walker& walker) const
{
    constexpr float Waist = 0.6f, Body = 0.25f, Small = 0.5f; // metres; the last one is half of it
    constexpr float Before = 0.3f, Sidestep = 0.7f;           // metres; metres per second
    const bool isStopped = walker.isBlocked && walker.doing == Walker::Doing::Walks;
    for (const Collider* thing : physics::OverlapSphere(walker.position + Up * Waist, isStopped ? Body + Before : Body,
                                                        {}, physics::Triggers::Ignored))
    {
        const Bounds box = thing->WorldBounds();
        if (box.extents.x > Small || box.extents.z > Small || thing->Owner().HasTag("Pedestrian")) continue;
        if (const Vector3 to = box.center - walker.position; isStopped && glm::dot(to, walker.ahead) > 0)
        {
            const Vector3 right = city::RightOf(walker.ahead);
            walker.position += right * (glm::dot(to, right) > 0 ? -Sidestep : Sidestep) * time::Delta();
        }
        const Vector2 from{walker.position.x - box.center.x, walker.position.z - box.center.z};
        const Vector2 deep = Vector2(box.extents.x, box.extents.z) + Body - glm::abs(from);
        if (deep.x <= 0 || deep.y <= 0) continue;
        if (deep.x < deep.y)
            walker.position.x += from.x < 0 ? -deep.x : deep.x;
        else
            walker.position.z += from.y < 0 ? -deep.y : deep.y;
    }
}

#include "traffic/cars/traffic.h"

#include "engine/core/time.h"
#include "engine/render/light.h"
#include "traffic/cars/slot_paint.h"
#include "traffic/people/smart_pedestrian.h"
#include "vehicle/level_controller.h"

SCENE_FIELDS(Traffic, cars, seed, bodies)
SCENE_NEEDS(Traffic, bodies)

namespace
{
// Metres from the player.
constexpr float Horizon = 340;
constexpr float Touch = 45;
constexpr float Doorstep = 30; // nobody stands there when he comes

// Of the car around its colliders.
traffic::CarForm FormOf(const Object& car)
{
    traffic::CarForm form;
    const auto* box = car.Get<BoxCollider>();
    if (!box) return form;
    const Vector3 size = box->size;
    form.length = size.z;
    form.width = size.x;
    form.axles = size.z * 0.6f;
    if (size.z > 6) form.power = 1.3f; // buses and lorries
    return form;
}
}

void Traffic::OnFixedStep()
{
    const auto* now = city::RoadGraph::Current();
    if (now != roads || !drivers) OnDisable();
    if (!now || (current && current != this)) return;
    if (!drivers) Begin(*now);

    since += time::Delta();
    if (since >= traffic::Drivers::Tick)
    {
        since -= traffic::Drivers::Tick;
        LookAtPlayer();
        drivers->Step(time::Now());
        ShowNear();
    }
    for (size_t i = 0; i < sights.size(); ++i)
        if (const Sight& sight = sights[i]; sight.solid && sight.solid->IsEnabled())
        {
            const auto place = drivers->PlaceOf(static_cast<int>(i), since / traffic::Drivers::Tick);
            sight.solid->MovePosition(place.position);
            sight.solid->MoveRotation(place.rotation);
        }
}

// Between two steps of physics, like the bodies.
void Traffic::OnFrame()
{
    if (!drivers) return;
    const float shown = since - time::FixedStep() * (1 - time::SinceStep());
    const bool isNight = Daylight::IsNight();
    for (size_t i = 0; i < sights.size(); ++i)
    {
        const Sight& sight = sights[i];
        if (!sight.object) continue;
        if (!sight.solid || !sight.solid->IsEnabled())
        {
            const auto place = drivers->PlaceOf(static_cast<int>(i), shown / traffic::Drivers::Tick);
            sight.object->SetPlace(place.position, place.rotation);
        }
        if (sight.lamps) sight.lamps->Show(drivers->cars[i], isNight, static_cast<float>(i) * 0.37f);
    }
}

void Traffic::OnDisable()
{
    if (!drivers) return;
    drivers.reset();
    roads = nullptr;
    sights.clear();
    idle.clear();
    if (group) group->Destroy();
    traffic::ForgetCars();
    if (current == this) current = nullptr;
}

void Traffic::Begin(const city::RoadGraph& city)
{
    std::erase(bodies, nullptr);
    current = this;
    roads = &city;
    drivers = std::make_unique<traffic::Drivers>(city, static_cast<uint64_t>(seed));
    drivers->crossings = &traffic::CrossingsInUse();
    group = CreateObject("Cars");
    forms.clear();
    for (const Ref<Object>& body : bodies) forms.push_back(FormOf(*body));
    idle.resize(bodies.size());
    Fill();
    ShowNear();
}

void Traffic::Fill()
{
    if (bodies.empty()) return;
    const Vector3 player = Crowd::Focus();
    float all = 0;
    for (const city::Lane& lane : roads->lanes) all += lane.junction == city::None ? lane.line.Length() : 0;
    for (int tries = 0; tries < cars * 20 && std::ssize(sights) < cars; ++tries)
    {
        float at = all * static_cast<float>(drivers->Chance(1 << 20)) / (1 << 20);
        int lane = 0;
        for (; lane + 1 < std::ssize(roads->lanes); ++lane)
        {
            const float length = roads->lanes[lane].junction == city::None ? roads->lanes[lane].line.Length() : 0;
            if (at < length) break;
            at -= length;
        }
        const city::LanePlace place{lane, at};
        if (roads->lanes[lane].isTram || glm::distance(roads->PositionOf(place), player) < Doorstep) continue;
        const int body = static_cast<int>(drivers->Chance(bodies.size()));
        if (drivers->Add(forms[body], place) != city::None) sights.push_back({.body = body});
    }
}

void Traffic::LookAtPlayer()
{
    const auto level = LevelController::Instance();
    const VehicleControl* car = level ? level->myCar.Get() : nullptr;
    const auto* body = car ? car->Get<RigidBody>() : nullptr;
    if (!body) return drivers->guests.clear();
    drivers->guests.resize(1);
    traffic::Guest& player = drivers->guests[0];
    const Object& object = car->Owner();
    player.position = object.Position();
    player.way = object.Forward();
    player.speed = std::max(glm::dot(body->Velocity(), player.way), 0.0f);
    player.indicates = car->isLeftBlinkerOn ? -1 : car->isRightBlinkerOn ? 1 : 0;
    for (const Object* part : object.Children())
        for (const Object* zone : part->Children())
            if (zone->HasTag("Car")) player.form = FormOf(*zone);
}

// ---- Their objects

void Traffic::ShowNear()
{
    const Vector3 player = Crowd::Focus();
    for (size_t i = 0; i < sights.size(); ++i)
    {
        Sight& sight = sights[i];
        const traffic::Driver& driver = drivers->cars[i];
        const float distance = glm::distance(roads->lanes[driver.lane].line.At(driver.at), player);
        if (!sight.object && distance < Horizon) Show(static_cast<int>(i));
        if (sight.object && distance > Horizon + 20) Hide(sight);
        if (sight.object) SetSolid(sight, distance < Touch);
    }
}

void Traffic::Show(int number)
{
    Sight& sight = sights[number];
    std::vector<Ref<Object>>& pool = idle[sight.body];
    if (pool.empty())
        pool.push_back(Instantiate(*bodies[sight.body], group, [](Object& car) { car.SetActive(false); }));
    sight.object = pool.back();
    pool.pop_back();
    Object& car = *sight.object;
    const auto place = drivers->PlaceOf(number);
    car.SetPlace(place.position, place.rotation);
    car.SetActive(true);
    sight.lamps = car.GetInChildren<CarLamps>();
    sight.solid = car.Get<RigidBody>();
    sight.collider = car.Get<Collider>();
    // He keeps his colour when he comes again.
    if (auto* paint = car.GetInChildren<SlotPaint>())
    {
        if (!paint->body) paint->body = car.Get<MeshRenderer>();
        paint->SwitchColor(number % paint->ColorCount());
    }
}

void Traffic::Hide(Sight& sight)
{
    SetSolid(sight, false);
    sight.object->SetActive(false);
    idle[sight.body].push_back(sight.object);
    sight = {.body = sight.body};
}

void Traffic::SetSolid(Sight& sight, bool on)
{
    if (sight.solid && sight.solid->IsEnabled() != on) sight.solid->SetEnabled(on);
    if (sight.collider && sight.collider->IsEnabled() != on) sight.collider->SetEnabled(on);
}

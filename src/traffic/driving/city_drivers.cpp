#include "traffic/driving/city_drivers.h"

#include "city/city.h"
#include "core/state/progress.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "traffic/driving/bus_lane.h"
#include "traffic/driving/closed_road.h"
#include "traffic/driving/pay_stop.h"
#include "traffic/driving/quiet_street.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/parking_goal.h"
#include "vehicle/driving/rain_sounds.h"
#include "vehicle/driving/road_grip.h"
#include "vehicle/driving/vehicle_control.h"

ENGINE_SYSTEM(CityDrivers, -10) // before physics, which takes the cars along

using traffic::Drivers;

namespace
{
constexpr float Touch = 45; // metres from the player in which cars are solid
}

CityDrivers::CityDrivers()
{
    arrival = city::RoadGraph::Arrives().Add(nullptr, [this](const city::RoadGraph& roads) {
        coming = std::async(std::launch::async, [&] { return std::make_unique<traffic::Drivers>(roads, 1); });
    });
}

CityDrivers::~CityDrivers() { city::RoadGraph::Arrives().Remove(arrival); }

Vector3 CityDrivers::Focus()
{
    if (const auto level = LevelController::Instance(); level && level->myCar) return level->myCar->Owner().Position();
    const Camera* camera = Camera::Main();
    return camera ? camera->Owner().Position() : Vector3(0);
}

void CityDrivers::OnSceneChange()
{
    if (!city::RoadGraph::Current()) coming = {}; // they were not wanted
}

traffic::Drivers* CityDrivers::Drivers()
{
    if (const auto* now = city::RoadGraph::Current(); now != roads)
    {
        roads = now;
        cars.clear();
        drivers = now ? coming.get() : nullptr;
        if (now) drivers->crossings = &traffic::CrossingsInUse();
        if (now) FindBusStops();
    }
    return drivers.get();
}

void CityDrivers::OnPhysics(float seconds)
{
    if (!drivers || !Drivers()) return; // none were wanted yet
    since += seconds;
    if (since >= Drivers::Tick)
    {
        since -= Drivers::Tick;
        LookAtPlayer();
        for (RoadObstacle* thing : obstacles)
            if (std::ranges::none_of(cars, [&](const Car& car) { return car.object.Get() == &thing->Owner(); }))
                drivers->guests.push_back(thing->AsGuest());
        drivers->closures.clear();
        for (const auto& one : ClosedRoad::All())
            if (one) drivers->closures.push_back(one->Place());
        drivers->quiet = QuietStreet::Lanes();
        drivers->busLanes = BusLane::All();
        drivers->payStops = PayStop::All();
        drivers->grip = RoadGrip::Current();
        drivers->Step(time::Now());
        for (int junction = 0; junction < std::ssize(roads->junctions); ++junction)
            if (const auto served = drivers->ServedLights(junction))
                city::City::ChangeLights(junction, served->group, served->light);
        ++steps;
        HonkAtPlayer();
        const Vector3 player = Focus();
        for (Car& car : cars)
            if (car.object && !car.isAlwaysSolid)
                if (const bool isNear = glm::distance(car.object->Position(), player) < Touch; isNear != car.isSolid)
                    SetSolid(car, isNear);
    }
    for (size_t i = 0; i < cars.size(); ++i)
        if (const Car& car = cars[i]; car.isSolid && car.solid)
        {
            const auto place = drivers->PlaceOf(static_cast<int>(i), since / Drivers::Tick);
            car.solid->MovePosition(place.position);
            car.solid->MoveRotation(place.rotation);
        }
}

// Between two steps of physics, like the bodies.
void CityDrivers::OnFrameHooks()
{
    if (!drivers || !Drivers()) return;
    const float shown = since - time::FixedStep() * (1 - time::SinceStep());
    constexpr float Fog = 150; // metres to half the view
    const Daylight* day = Daylight::Current();
    const bool isDim =
        Daylight::IsNight() || RainSounds::IsRaining() || SnowCover::IsThere() || (day && day->fogDistance < Fog);
    for (size_t i = 0; i < cars.size(); ++i)
    {
        const Car& car = cars[i];
        if (!car.object) continue;
        const auto place = drivers->PlaceOf(static_cast<int>(i), shown / Drivers::Tick);
        if (!car.isSolid || !car.solid) car.object->SetPlace(place.position, place.rotation);
        if (car.look) car.look->Show(drivers->cars[i], place.steer, isDim, static_cast<float>(i) * 0.37f);
    }
}

void CityDrivers::LookAtPlayer()
{
    const auto level = LevelController::Instance();
    const VehicleControl* car = level ? level->myCar.Get() : nullptr;
    const auto* body = car ? car->Get<RigidBody>() : nullptr;
    drivers->guests.resize(
        body && drivers->Player() ? 1 : 0); // the player comes first, and keeps what they know of that car
    const bool isFree = drive::IsFree();
    if (body && drivers->guests.empty()) drivers->guests.push_back({.canBePassed = isFree});
    if (!body) return;
    traffic::Guest& player = drivers->guests[0];
    const Object& object = car->Owner();
    player.position = object.Position();
    player.way = object.Forward();
    player.speed = std::max(glm::dot(body->Velocity(), player.way), 0.0f);
    player.backs = std::max(-glm::dot(body->Velocity(), player.way), 0.0f);
    constexpr float SetsOff = 2;                  // metres per second
    player.canBePassed |= player.speed > SetsOff; // while the player reads what a lesson wants, no car overtakes
    const Object* spot = level->currentParkingspot.Get();
    const auto* goal = spot ? spot->Get<ParkingGoal>() : nullptr;
    player.mayBackUp = goal && goal->MayBackUp(object);
    if (goal) player.spot = spot->Position();
    player.indicates = car->isLeftBlinkerOn ? -1 : car->isRightBlinkerOn ? 1 : 0;
    player.form = FormOfPlayers(object);
}

// Where the city has its shelters: in a bay of their own, or at the kerb.
void CityDrivers::FindBusStops()
{
    constexpr float Far = 12, Near = 4;           // metres from a shelter to its lane, and to its bay
    constexpr float HalfBus = 1.25f, Gap = 0.15f; // metres; from there to the kerb
    for (const city::City* city : FindComponents<city::City>())
        for (const city::Place& place : city->map->plan.places)
            for (const Vector3& point : place.points)
            {
                if (place.name != "Props/BusStop") break;
                const Vector3 shelter(point.x, 0, point.z);
                city::LanePlace stop = roads->NearestLane(shelter, {}, Far);
                while (stop && roads->lanes[stop.lane].right != city::None) stop.lane = roads->lanes[stop.lane].right;
                if (!stop || roads->lanes[stop.lane].junction != city::None) continue;
                const bool hasBay = std::ranges::any_of(roads->bays, [&](const city::Bay& bay) {
                    return bay.isKeptFree && glm::distance(bay.position, shelter) < Near;
                });
                stop.apart = roads->lanes[stop.lane].width / 2 + (hasBay ? city::Bay::Width : 0) - HalfBus - Gap;
                drivers->busStops.push_back(stop);
            }
}

// A car that the player has hit honks; and once, one that has waited long behind, unless there is a reason to stand there.
void CityDrivers::HonkAtPlayer()
{
    for (size_t i = 0; i < cars.size(); ++i)
        if (const bool isHit = drivers->cars[i].shaken > 0; std::exchange(cars[i].isHit, isHit) != isHit && isHit)
            if (cars[i].look) cars[i].look->Honk();
    constexpr float Patience = 8; // seconds
    if (!drivers->Player() || time::Now() < quietUntil) return;
    const traffic::Guest& player = *drivers->Player();
    if (player.stood < Patience || !player.isInTheWay) return;
    for (size_t i = 0; i < cars.size(); ++i)
    {
        const traffic::Driver& driver = drivers->cars[i];
        if (!cars[i].look || driver.reason != traffic::Reason::Player || driver.stood < Patience) continue;
        cars[i].look->Honk();
        quietUntil = time::Now() + 30;
        return;
    }
}

bool CityDrivers::HasSirenNear(Vector3 place) const
{
    constexpr float Near = 120; // metres: whoever has made way comes back when it is well past
    if (!drivers) return false;
    for (int i = 0; i < std::ssize(drivers->cars); ++i)
        if (const traffic::Driver& driver = drivers->cars[i]; driver.isUrgent && driver.lane != city::None)
            if (glm::distance(drivers->PlaceOf(i).position, place) < Near) return true;
    return false;
}

bool CityDrivers::HasSirenBehind(const Object& playersCar) const
{
    constexpr float Near = 40, Aside = 3, Along = 0.7f; // metres; cosine
    for (int i = 0; drivers && i < std::ssize(drivers->cars); ++i)
    {
        const traffic::Driver& driver = drivers->cars[i];
        if (!driver.isUrgent || driver.lane == city::None) continue;
        const auto its = drivers->PlaceOf(i);
        const Vector3 place = playersCar.ToLocal(its.position);
        if (place.z < 0 && place.z > -Near && std::abs(place.x) < Aside &&
            glm::dot(its.rotation * engine::Forward, playersCar.Forward()) > Along)
            return true;
    }
    return false;
}

bool CityDrivers::HasCarAt(const Object& playersCar, float end) const
{
    constexpr float Near = 4, Aside = 0.3f; // metres
    if (!drivers) return false;
    const traffic::CarForm own = FormOfPlayers(playersCar);
    for (int i = 0; i < std::ssize(drivers->cars); ++i)
    {
        const traffic::Driver& driver = drivers->cars[i];
        if (driver.lane == city::None) continue;
        const Vector3 place = playersCar.ToLocal(drivers->PlaceOf(i).position);
        const float away = place.z * end, gap = away - (own.length + driver.form.length) / 2;
        if (away > 0 && gap > -driver.form.length / 2 && gap < Near && std::abs(place.y) < 3 &&
            std::abs(place.x) < (own.width + driver.form.width) / 2 + Aside)
            return true;
    }
    return false;
}

bool CityDrivers::HasCarBeside(const Object& playersCar) const
{
    constexpr Vector3 Middle{-2, 0, 3}, Reach{3, 3, 7}; // metres
    for (int i = 0; drivers && i < std::ssize(drivers->cars); ++i)
        if (drivers->cars[i].lane != city::None &&
            glm::all(
                glm::lessThan(glm::abs(playersCar.ToLocal(drivers->PlaceOf(i).position) - Middle), Vector3(Reach))))
            return true;
    return false;
}

traffic::CarForm CityDrivers::FormOfPlayers(const Object& car)
{
    for (const Object* part : car.Children())
        for (const Object* zone : part->Children())
            if (zone->HasTag("Car")) return FormOf(*zone);
    return {};
}

traffic::CarForm CityDrivers::FormOf(const Object& car)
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

void CityDrivers::Attach(int number, Object& car, bool isAlwaysSolid)
{
    if (number >= std::ssize(cars)) cars.resize(number + 1);
    const auto place = drivers->PlaceOf(number);
    car.SetPlace(place.position, place.rotation);
    cars[number] = {&car, car.GetInChildren<CarLook>(), car.Get<RigidBody>(), car.Get<Collider>(), isAlwaysSolid};
    SetSolid(cars[number], isAlwaysSolid || glm::distance(place.position, Focus()) < Touch);
}

void CityDrivers::Detach(int number)
{
    if (number < std::ssize(cars)) cars[number] = {};
}

void CityDrivers::Remove(int number)
{
    Detach(number);
    if (drivers && number != city::None) drivers->Remove(number);
}

void CityDrivers::SetSolid(Car& car, bool on)
{
    car.isSolid = on;
    if (car.solid) car.solid->SetEnabled(on);
    if (car.collider) car.collider->SetEnabled(on);
    if (car.look) car.look->ComeClose(car.object->Get<MeshRenderer>(), on);
}

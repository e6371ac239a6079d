// The drivers of the loaded city, and the cars that stand for them in the scene. It moves all of them in one pass; those that
// are close to the player are solid bodies, and the drivers look out for the player's car.
//
//     auto& city = CityDrivers::Get();
//     const int number = city.Drivers()->Add(form, place);
//     city.Attach(number, car);
#pragma once

#include "engine/core/runtime.h"
#include "engine/physics/rigid_body.h"
#include "traffic/driving/car_look.h"
#include "traffic/driving/road_obstacle.h"

#include <future>
#include <memory>

class CityDrivers : public System
{
public:
    CityDrivers();
    ~CityDrivers() override;
    static CityDrivers& Get() { return Runtime::Get().GetSystem<CityDrivers>(); }
    // What cars and people appear and disappear around: the player's car, else the camera.
    static Vector3 Focus();

    // None where no city is. Goes with the city, and all numbers with it.
    traffic::Drivers* Drivers();
    uint64_t Steps() const { return steps; } // of the drivers

    void Attach(int number, Object& car, bool isAlwaysSolid = false);
    void Detach(int number);
    Object* CarOf(int number) const { return number < std::ssize(cars) ? cars[number].object.Get() : nullptr; }
    void Remove(int number); // the driver; the car's object stays where it is

    // A car with a blue light, for which all make way.
    bool HasSirenNear(Vector3 place) const;
    bool HasSirenBehind(const Object& playersCar) const; // close, in its lane: it can't get past yet

    // So near that whoever backs up would hit it.
    bool HasCarBehind(const Object& playersCar) const { return HasCarAt(playersCar, -1); }
    bool HasCarAhead(const Object& playersCar) const { return HasCarAt(playersCar, 1); } // nose to nose, say
    // On the lane to its left, where it would pull out.
    bool HasCarBeside(const Object& playersCar) const;

    // From the size of its BoxCollider.
    static traffic::CarForm FormOf(const Object& car);
    static traffic::CarForm FormOfPlayers(const Object& car); // also of its template

private:
    friend class RoadObstacle;
    bool HasCarAt(const Object& playersCar, float end) const; // 1: before it, -1: behind it
    void OnPhysics(float seconds) override;
    void OnFrameHooks() override;
    void OnSceneChange() override;
    void LookAtPlayer();
    void HonkAtPlayer();
    void FindBusStops();
    struct Car // by the driver's number
    {
        Ref<Object> object;
        Ref<CarLook> look;
        Ref<RigidBody> solid; // runs while the player is close
        Ref<Collider> collider;
        bool isAlwaysSolid = false, isSolid = false, isHit = false;
    };
    static void SetSolid(Car& car, bool on);
    std::unique_ptr<traffic::Drivers> drivers;
    std::future<std::unique_ptr<traffic::Drivers>> coming; // they have to learn the roads
    HandlerId arrival;
    const city::RoadGraph* roads = nullptr;
    std::vector<Car> cars;
    std::vector<RoadObstacle*> obstacles;
    float since = 0; // seconds since the last step of the drivers
    uint64_t steps = 0;
    double quietUntil = 0;
};

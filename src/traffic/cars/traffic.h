// Fills the city with cars that drive by themselves. All of them drive all the time, so that whoever comes round a corner has
// been on his way for long; only those near the player have objects, and only the nearest can be touched.
#pragma once

#include "engine/physics/rigid_body.h"
#include "traffic/cars/car_lamps.h"
#include "traffic/driving/drivers.h"

class Traffic : public Component
{
    COMPONENT(Traffic)

public:
    int cars = 250; // in the whole city
    int seed = 1;   // the same one gives the same traffic
    // Templates of cars; those named several times come more often. Each has a BoxCollider as large as it is.
    std::vector<Ref<Object>> bodies;

    // That of the loaded city; none before its first frame.
    static Traffic* Current() { return current; }
    traffic::Drivers* Drivers() { return drivers.get(); }

private:
    void OnFixedStep() override;
    void OnFrame() override;
    void OnDisable() override;
    void Begin(const city::RoadGraph& roads);
    void Fill();
    void LookAtPlayer();
    void ShowNear();

    struct Sight // of a driver, by his number
    {
        int body = 0;
        Ref<Object> object; // none while he is far away
        Ref<CarLamps> lamps;
        Ref<RigidBody> solid; // runs while he is close
        Ref<Collider> collider;
    };
    void Show(int number);
    void Hide(Sight& sight);
    void SetSolid(Sight& sight, bool on);

    std::unique_ptr<traffic::Drivers> drivers;
    const city::RoadGraph* roads = nullptr;
    std::vector<Sight> sights;
    std::vector<std::vector<Ref<Object>>> idle; // by body
    std::vector<traffic::CarForm> forms;
    Ref<Object> group;
    float since = 0; // seconds since the last step of the drivers
    static inline Ref<Traffic> current;
};

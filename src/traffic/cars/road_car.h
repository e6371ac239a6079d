// A car of a scene that drives by itself and keeps the rules, like those of the Traffic. It begins in the lane that it is next to.
//
//     { "template": "Cars/TrafficPolice", "position": [2, 0, 40], "components": [{"type": "SmartAICar"}] }
#pragma once

#include "traffic/driving/city_drivers.h"
#include "traffic/waypoints_container.h"

class RoadCar : public Component
{
    COMPONENT(RoadCar)

public:
    Ref<WaypointsContainer> waypointsContainer; // the way that it takes; none: as it likes
    float topSpeed = 0;                         // metres per second; 0: as fast as the road allows
    float hurry = 0;                            // times what the signs allow; 0: as it happens
    float power = traffic::CarForm().power;
    float begins = 0;      // metres per second with which it sets off
    bool isUrgent = false; // its blue light is on, and all make way
    bool isBus = false;    // halts at bus stops, and may use their lanes

    // Why it stands: the causes. It drives on when none is left, also when one is destroyed or switched off. While the
    // component is disabled, it stands too; without its object it is gone, and begins anew where it was.
    void Hold(Component& cause);
    void Release(const Component& cause);
    bool IsHeld() const;

    const traffic::Driver* Driver() const; // none before its first step, and where no city is
    int PassedWaypoints() const { return passed; }
    int Waypoints() const;
    bool HasArrived() const { return Waypoints() > 0 && passed >= Waypoints(); }

protected:
    void OnFixedStep() override;
    void OnDisable() override;
    void OnDestroy() override;
    void StartAt(const city::LanePlace& place, int waypoint);

    int passed = 0;

private:
    std::vector<int> FindRoute(const city::RoadGraph& roads, const city::LanePlace& from) const;
    void Leave();
    void CountWaypoints();

    traffic::Drivers* drivers = nullptr;
    int number = city::None;
    std::vector<Ref<Component>> causes;
};

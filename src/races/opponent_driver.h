// The opponent of a race: drives his route by the rules. What stands on the route tells him when to stop, how fast to be and
// where it ends.
#pragma once

#include "traffic/cars/road_car.h"

struct OpponentSettings
{
    bool resetWhenStuck = true, resetToRoute = true; // he is put back onto his way
};

struct OpponentVehicle
{
    float topSpeed = 50; // km/h
};

class OpponentDriver : public RoadCar
{
    COMPONENT(OpponentDriver)

public:
    OpponentSettings settings;
    OpponentVehicle vehicle; // as the race has them
    bool canStop = false;    // something has stopped him, and he doesn't start by himself

    void StopDriving();
    void StartDriving();
    void DriveToEndPoint();        // rolls out behind the finish
    void SetTopSpeed(float speed); // km/h, for a while
    void ResetTopSpeed() { SetTopSpeed(vehicle.topSpeed); }

    engine::Event<> finished;

private:
    void OnStart() override { ResetTopSpeed(); }
    void OnFixedStep() override;

    float stuck = 0; // seconds
};

// The opponent of a race: drives his route by the rules. What stands on the route tells him when to stop, how fast to be and
// where it ends. He reads signs as the player does, off his speedometer, and is quicker than the rest of the traffic.
#pragma once

#include "traffic/cars/road_car.h"
#include "vehicle/cameras/auto_transparent.h"
#include "vehicle/drive/speed.h"

struct OpponentSettings
{
    bool resetWhenStuck = true, resetToRoute = true; // he is put back onto his way
};

struct OpponentVehicle
{
    float topSpeed = 50; // on the speedometer
};

class OpponentDriver : public RoadCar
{
    COMPONENT(OpponentDriver)

public:
    OpponentDriver()
    {
        hurry = KilometresPerHour(1);
        power = 3;
    }

    OpponentSettings settings;
    OpponentVehicle vehicle; // as the race has them
    bool canStop = false;    // something has stopped him, and he doesn't start by himself

    void StopDriving();
    void StartDriving();
    void DriveToEndPoint();        // rolls out behind the finish, and the player sees through him
    void SetTopSpeed(float speed); // on the speedometer, for a while
    void ResetTopSpeed() { SetTopSpeed(vehicle.topSpeed); }

    FadeSettings ghost; // as he is then

private:
    void OnStart() override { ResetTopSpeed(); }
    void OnFixedStep() override;
    void OnFrame() override;

    float stuck = 0; // seconds
    bool hasFinished = false;
};

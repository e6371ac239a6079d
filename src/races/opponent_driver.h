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
    float topSpeed = 60; // on the speedometer, where signs allow it
    float seconds = 0;   // in which he wants to be at the finish; 0: as soon as he may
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
    float lead = 0;          // metres by which he is ahead of the player
    float left = 0;          // metres that he still has to go; both are told by the RaceProgress

    void StopDriving();
    void StartDriving();
    void DriveToEndPoint();        // comes to rest there, and the player sees through him
    void SetTopSpeed(float speed); // on the speedometer, for a while
    void ResetTopSpeed() { SetTopSpeed(vehicle.topSpeed); }

    FadeSettings ghost; // as he is then

private:
    void OnStart() override { ResetTopSpeed(); }
    void OnFixedStep() override;
    void OnFrame() override;
    float Pace() const;
    float Ease() const;
    float ToEnd() const;

    float allowed = 0; // metres per second, by his settings and the zone that he is in
    float driven = 0;  // seconds
    float way = 0;     // metres, from his start
    float stuck = 0;   // the same
    bool hasFinished = false;
};

// The opponent of a race: drives a route by the rules. What stands on the route says when to stop, how fast to be and
// where it ends. Signs mean the speedometer, as for the player, and the opponent is quicker than the rest of the traffic.
#pragma once

#include "traffic/cars/road_car.h"
#include "vehicle/cameras/auto_transparent.h"
#include "vehicle/drive/speed.h"

struct OpponentSettings
{
    bool resetWhenStuck = true, resetToRoute = true; // puts the car back onto its way
};

struct OpponentVehicle
{
    float topSpeed = 60; // on the speedometer, where signs allow it
    float seconds = 0;   // until the finish, as planned; 0: as soon as the rules allow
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
    bool canStop = false;    // something has stopped the car, and has to start it again
    float lead = 0;          // metres ahead of the player
    float left = 0;          // metres to the finish; the RaceProgress sets both

    void StopDriving();
    void StartDriving();
    void DriveToEndPoint();        // comes to rest there, and turns see-through
    void SetTopSpeed(float speed); // on the speedometer, for a while
    void ResetTopSpeed() { SetTopSpeed(vehicle.topSpeed); }

    FadeSettings ghost; // the look of that

private:
    void OnStart() override { ResetTopSpeed(); }
    void OnFixedStep() override;
    void OnFrame() override;
    float Planned() const;
    float Pace() const;
    float Ease() const;
    float ToEnd() const;

    float allowed = 0; // metres per second, by the settings and the zone around the car
    float driven = 0;  // seconds
    float way = 0;     // metres, from the start
    float stuck = 0;   // the same
    bool hasFinished = false;
};

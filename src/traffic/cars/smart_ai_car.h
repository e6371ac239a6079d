// A car that waits until another one comes, and ends its drive at its last waypoint.
#pragma once

#include "traffic/cars/road_car.h"

// Where a car began.
struct SmartCarInitData
{
    Vector3 InitialPosition, InitialRotation; // in its parent
    int InitialPoint = 0;                     // the waypoint that it headed for
};

class SmartAICar : public RoadCar
{
    COMPONENT(SmartAICar)

public:
    bool isActive = false;     // it has been woken
    bool followSignals = true; // SmartAICarFollowSigns stop it
    SmartCarInitData initData;

    void ResetCar(); // back to where it began

private:
    void OnCreate() override;
};

// The parking assistant: takes a car that comes slowly enough into a place to park, and rolls it on to where it shall stand.
// Stands beside the ParkingGoal, whose right axis is the way in. The settings switch it off.
#pragma once

#include "vehicle/drive/parking_goal.h"
#include "vehicle/driving/vehicle_control.h"

class AutoParking : public Component
{
    COMPONENT(AutoParking)

public:
    float distanceFromParkingSpot = 0.5f; // metres that count as arrived: there it is pulled no more
    float VehicleMovinDamping = 0.5f;     // part of the remaining way in a second
    float AutoParkingSpeed = 10;          // metres per second; a faster car has to brake first
    Event<> OnAutoParkingStart;

    // Straight ahead of the car, level with the spot.
    Vector3 TargetparkingPos() const;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnFixedStep() override;
    void RollOn(VehicleControl& car, Vector3 velocity) const;
    void Release();
    void EndParking();

    Ref<ParkingGoal> mp;
    bool isAllChecked = false; // the assistant has the car
    bool isParked = false;     // and does not take it again before it has left
};

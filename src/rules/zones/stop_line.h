// Where one has to stop, a metre or two too far costs nothing: the car itself hides the line from its driver.
#pragma once

#include "engine/core/routine.h"
#include "rules/zones/keep_out.h"
#include "vehicle/driving/vehicle_control.h"

// A slow car that has just come over a line.
class LateStop
{
public:
    static bool MayBe(const VehicleControl& car);
    explicit LateStop(VehicleControl& car) : car(car), from(car.Owner().Position()) {}

    // To be asked in each frame: whether he drives on, before or after he has stopped. Tells him as he stops.
    bool DrivesOn(const LocalisableText& late);
    bool HasStopped() const { return hasStopped; }

private:
    Ref<VehicleControl> car;
    Vector3 from;
    bool hasStopped = false;
};

// Beside a KeepOut where one waits.
class StopLine : public Excuse
{
    COMPONENT(StopLine)

public:
    // Of a sign before a junction: goes once he has stopped, or driven through, and is for those who come to the junction. None:
    // he has to wait until the zone is switched off.
    Ref<Object> assembly;
    LocalisableText late = LocalisableText::CreateLocalised("Rules.StopSign.Late");

    bool Holds(VehicleControl& car) override;

private:
    void OnStart() override;
    void OnTriggerExit(Collider& other) override;
    Routine SeeWhetherItStops(Ref<VehicleControl> car);
};

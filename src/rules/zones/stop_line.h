// Where one has to stop, a metre or two too far costs nothing: the car itself hides the line from its driver. Before a junction,
// he may also roll a few metres over it, so that a siren behind him gets past.
#pragma once

#include "engine/core/routine.h"
#include "rules/zones/keep_out.h"
#include "vehicle/driving/vehicle_control.h"

// A slow car that has just come over a line.
class LateStop
{
public:
    static constexpr float Slow = 20;    // as the speedometer shows it
    static constexpr float Usual = 2.5f; // metres: from 15 km/h one comes to rest 2 m behind it

    static bool MayBe(const VehicleControl& car) { return car.speed < Slow; }
    explicit LateStop(VehicleControl& car, float room = Usual, bool isAtJunction = true)
        : car(car), from(car.Owner().Position()), room(room), isAtJunction(isAtJunction)
    {
    }

    // To be asked in each frame: whether he drives on, before or after he has stopped. Tells him as he stops.
    bool DrivesOn(const LocalisableText& late);
    bool HasStopped() const { return hasStopped; }

private:
    Ref<VehicleControl> car;
    Vector3 from;
    float room;
    bool isAtJunction;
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
    float room = LateStop::Usual; // metres behind it in which he is in nobody's way

    bool Holds(VehicleControl& car) override;

private:
    void OnStart() override;
    void OnTriggerExit(Collider& other) override;
    Routine SeeWhetherItStops(Ref<VehicleControl> car);
};

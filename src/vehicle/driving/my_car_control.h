// The car that the player drives: tells which way it goes and whether it climbs, for the cameras behind it.
#pragma once

#include "vehicle/driving/vehicle_control.h"

using MyIntEvent = Event<int>;

class MyCarControl : public VehicleControl
{
    COMPONENT(MyCarControl)

public:
    MyIntEvent OnDirectionChanged;   // see direction()
    MyIntEvent OnInclinationChanged; // 1 uphill, 0 no longer

    int direction() const; // 1 forwards, 0 in neutral, -1 in reverse
    // Where arrows along the way begin.
    Object& CarGroundTransform();

private:
    void OnLateFrame() override;
    void LeaveDropPoint() const;

    int lastDirection = 1; // as told
    bool isInclined = false;
    Ref<Object> carGroundTransform;
};

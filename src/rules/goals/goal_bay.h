// The bay of a MainParker: whether a car stands well in it, and what a driver has to do who thinks so.
#pragma once

#include "vehicle/drive/notice.h"

class MainParker;

class GoalBay
{
public:
    explicit GoalBay(MainParker& goal) : goal(goal) {}

    bool FitTo(float car);
    void Judge(); // while the car touches it
    void Guide(); // in each frame: a driver who has stopped beside it
    bool HasWheelOutside() const;

private:
    bool IsInReverse(const Object& car) const;
    bool IsIn(const Object& car) const;
    bool Touches(const Object& car) const;
    bool HasPassed(const Object& car) const;
    void AskAllTheWayIn();
    void AskOnceWayOutIsFree();
    Notice WayIn(const Object& car);
    Notice OutAgain(const LocalisableText& text);

    MainParker& goal;
    float half = 2.6f;          // metres of it, from its middle
    bool isWayOutTaken = false; // so that the driver was told to wait
};

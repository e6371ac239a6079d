// Takes away the cars that are parked around it, and the trees and the sign that would hide it.
#pragma once

#include "engine/core/component.h"

class RoomOnRoad : public engine::Component
{
    COMPONENT(RoomOnRoad)

public:
    float radius = 7; // metres, to the middles of cars
    float trees = 0;  // metres, to their trunks
    // Metres of the same strip beside the road that a driver passes before he comes there, along its right axis. No tree stands on
    // them either.
    float approach = 0;
    std::string sign; // of the city, by its picture: goes where the situation has one that says more

private:
    void OnCreate() override;
    void ClearApproach() const;
    void TakeSign() const;
};

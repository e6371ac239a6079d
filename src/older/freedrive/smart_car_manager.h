// Lets the cars of a scene rest while the player is far away. Those of the Traffic need none.
#pragma once

#include "traffic/cars/smart_ai_car.h"

class FreeDriveSmartCarManager : public Component
{
    COMPONENT(FreeDriveSmartCarManager)

public:
    std::vector<Ref<SmartAICar>> SmarCarList;
    float Timer = 0; // seconds until it looks again

    void InitallCars();  // all of them drive
    void ReSetAllCars(); // back to where they began

private:
    void OnFrame() override;
};

// The lamps of a car in the traffic. They show what its driver does.
#pragma once

#include "engine/core/component.h"
#include "traffic/driving/drivers.h"

class CarLamps : public engine::Component
{
    COMPONENT(CarLamps)

public:
    engine::Ref<engine::Object> headLamps, tailLamps, brakeLamps, leftBlinkers,
        rightBlinkers; // lit while they are active

    // `beat`: seconds by which its blinkers are ahead of others.
    void Show(const traffic::Driver& driver, bool isNight, float beat);
};

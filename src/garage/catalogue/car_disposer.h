// Removes the cars that the player has leafed past in the garage: one at a time, and only once leafing pauses, so that it
// never falters.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

#include <deque>

class CarDisposer : public Component
{
    COMPONENT(CarDisposer)

public:
    float WaitTimeToDispose = 2; // seconds without a further car

    static void QueueForDispose(Object& car);

private:
    void OnCreate() override;
    void OnFrame() override;
    Routine Dispose();

    bool isDisposing = false; // a run may go on

    static inline std::deque<Ref<Object>> carsToDispose;
    static inline double lastDisposeCarTime = 0;
};

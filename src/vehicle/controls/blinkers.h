// A button of the screen that signals to one side: until the corner is behind the car, for four seconds of driving straight on,
// until it is pressed again, or until the car signals to the other one. Where the arrows lead round the next corner too, it stays
// on for that. The car is that of the running level.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

class Blinkers : public Component
{
    COMPONENT(Blinkers)

public:
    enum class BlinkerType { Left, Right };

    BlinkerType myType = BlinkerType::Left;
    Ref<Blinkers> otherBlinker;
    Ref<Object> myChild; // shown while it signals

    void StartBlinker(); // or stops it
    void StopBlinker();

private:
    void OnFrame() override;
    void Signal(bool on);
    bool IsTurnAhead();
    bool IsLedToTurn() const; // to its side, at the end of the lane

    float secondsLeft = 0;
    bool hasTurned = false; // where it has signalled to
    int at = -1;            // the lane that the car was in
};

// The steering wheel on the screen. A finger turns it about its middle, keys turn it through TurnTo, and let go it turns
// back. The running level asks for its angle in each frame.
#pragma once

#include "engine/core/event.h"
#include "engine/input/pointer.h"
#include "engine/ui/graphic.h"

class Steering : public Component
{
    COMPONENT(Steering)

public:
    Ref<Graphic> UI_Element;          // what turns, and takes the finger
    float maximumSteeringAngle = 200; // degrees to each side
    float wheelReleasedSpeed = 200;   // degrees a second, back to the middle

    float GetAngle() const { return wheelAngle / maximumSteeringAngle; } // -1 left .. 1 right
    // For SteeringArrows: -1..1 as long as a key is held, then 0, which goes straight on at once.
    void TurnTo(float amount);

    float wheelAngle = 0; // degrees to the right
    bool wheelBeingHeld = false;

    // A newcomer has turned it: no explanation is needed any more.
    static inline Event<> turnedByNewcomer;

private:
    void OnStart() override;
    void OnDisable() override;
    void OnFrame() override;

    void PressEvent(const Pointer& pointer);
    void DragEvent(const Pointer& pointer);
    void TellNewcomer() const;
    void ReleaseEvent(const Pointer& pointer);
    Vector2 FromCenter(const Pointer& pointer) const;

    float wheelPrevAngle = 0; // of the finger: 0 above the middle, 180 below it, on either side
    float shownAngle = 0;     // keys turn the wheel at once, and its picture follows
    bool isTurnedByKey = false;
};

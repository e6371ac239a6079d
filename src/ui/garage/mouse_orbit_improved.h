// Turns the turntable of a showroom: the player drags across the picture or holds A or D. Left alone, it turns slowly by
// itself. Stands on an element behind all others of the screen.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/input/pointer.h"
#include "engine/ui/group.h"
#include "ui/garage/showroom_parts.h"

class MouseOrbitImproved : public Component
{
    COMPONENT(MouseOrbitImproved)

public:
    Ref<RotateCar> garageBaseObject; // the turntable, with the car on it
    Ref<engine::Group> panels;       // make room for the car while it is turned; may be missing
    float degreesAcross = 300;       // for a drag from one side of the screen to the other
    float keySpeed = 110;            // degrees a second
    float ownSpeed = 6;
    float patience = 3; // seconds without a touch until it turns by itself

private:
    void OnFrame() override;
    void OnLateFrame() override;
    void OnPointerDown(const Pointer&) override { isHeld = true; }
    void OnPointerUp(const Pointer&) override { isHeld = false; }
    void OnDrag(const Pointer& pointer) override;

    Ref<Object> shown;
    bool isHeld = false;
    bool isLookedAt = false; // and turned by the player
    float rested = 0;        // seconds
    float dragged = 0;       // degrees in this frame
};

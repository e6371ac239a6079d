// Notices when somebody looks round a car on show. Left alone, its turntable turns slowly.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/object.h"
#include "ui/garage/showroom_parts.h"

class MouseOrbitImproved : public Component
{
    COMPONENT(MouseOrbitImproved)

public:
    Ref<RotateCar> garageBaseObject; // the turntable, with the car on it
    Ref<DragMouseOrbit> view;
    float ownSpeed = 6; // degrees a second
    float patience = 3; // seconds without a touch until it turns by itself
    Event<bool> rests;  // false: the player has begun to look round

private:
    void OnFrame() override;
    void OnLateFrame() override;

    Ref<Object> shown;
    float rested = 0; // seconds
    bool isLookedAt = false;
};

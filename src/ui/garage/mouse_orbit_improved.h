// A showroom while somebody looks round in it: the panels make room for the car. Left alone, the turntable turns slowly.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/ui/group.h"
#include "ui/garage/showroom_parts.h"

class MouseOrbitImproved : public Component
{
    COMPONENT(MouseOrbitImproved)

public:
    Ref<RotateCar> garageBaseObject; // the turntable, with the car on it
    Ref<DragMouseOrbit> view;
    Ref<engine::Group> panels;
    float ownSpeed = 6; // degrees a second
    float patience = 3; // seconds without a touch until it turns by itself
    Event<> looksRound, restsAgain;

private:
    void OnFrame() override;
    void OnLateFrame() override;

    Ref<Object> shown;
    float rested = 0; // seconds
    bool isLookedAt = false;
};

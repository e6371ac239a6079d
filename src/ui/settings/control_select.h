// The page of the settings that is about steering: how, with which hand, and how far the wheels turn for it. It shows what is
// stored, and its controls call it.
#pragma once

#include "engine/ui/segmented_control.h"
#include "engine/ui/slider.h"

class ControlSelect : public Component
{
    COMPONENT(ControlSelect)

public:
    Ref<SegmentedControl> controls; // by ControlType
    Ref<SegmentedControl> hand;     // by DrivingType
    Ref<Slider> sensitivity;        // 0..10

    void SelectControl(int type);
    void SelectHand(int type);
    void SelectSensitivity(float value);

private:
    void OnEnable() override;
};

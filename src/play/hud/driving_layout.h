// The driver's controls for one hand: the wheel on this side of the screen, the pedals on the other. The HUD has one for each
// hand and shows the player's.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "vehicle/controls/steering.h"

class DrivingLayout : public Component
{
    COMPONENT(DrivingLayout)

public:
    Ref<Control> brakeButton, accButton;
    Ref<Toggle> engineButton;
    Ref<Button> seatBeltButton;          // its Animator asks for attention until the belt is on ...
    Ref<Object> beltOn;                  // ... which this shows ...
    Ref<Object> beltAsked;               // ... and this says until then
    Ref<Object> manualGearButton;        // for shifting by hand ...
    Ref<Object> gearOn, gearReverse;     // ... with its marks
    Ref<Object> brakeReverses;           // the mark on the brake pedal of all others
    Ref<Object> ControlPanel, TiltPanel; // in place of each other: what steers, and what says that the device does
    Ref<Steering> steering;              // the wheel ...
    Ref<Object> touchButtons;            // ... or two buttons
    Ref<Image> headlightButtonImage;
    Ref<Text> speedText;
    Ref<Image> speedRing;                   // three quarters of it at the car's top speed
    Ref<Object> inReverse;                  // shown while the car is, or rolls back
    Ref<Object> tutorialPanel;              // explains the controls in the very first drive ...
    std::vector<Ref<Object>> steeringHints; // ... of which this is about steering, by ControlType
    Ref<Object> blinkersNotificationPanel;

    // The switch steps back once it is on: there is nothing more to do.
    void ShowEngine(bool isOn) const;
    void ShowBelt(bool isOn, bool asks) const;
};

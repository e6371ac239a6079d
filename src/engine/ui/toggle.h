// A toggle, checkbox or radio button: on or off, alone or as one of a ToggleGroup.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/box.h"
#include "engine/ui/control.h"
#include "engine/ui/group.h"

namespace engine
{

class ToggleGroup;

class Toggle : public Control
{
    COMPONENT(Toggle)

public:
    bool isOn = false; // as it begins; from then on SetOn
    Ref<ToggleGroup> group;
    Event<bool> changed;  // also when code sets it
    bool staysOn = false; // a tap can't switch it off

    // What shows the state; each may be missing.
    Ref<Group> onMark, offMark; // faded in while it is on, and while it is off
    Ref<Box> knob;              // slides by its travel when it goes on
    Vector2 knobTravel{0};

    bool IsOn() const { return isOn; }
    void SetOn(bool on);
    void Flip() { SetOn(!isOn); }
    void SetSilently(bool on);

private:
    friend class ToggleGroup;

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnPointerClick(const Pointer&) override;
    void Show(float way);

    float shownOn = -1; // 0..1
    bool knobPlaced = false;
    Vector2 knobRest{0};
};

}

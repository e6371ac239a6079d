// The base of all controls, of everything that reacts to a finger: buttons, toggles, sliders. It answers every touch
// with a change of colour and size of all that it shows.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/math.h"
#include "engine/input/pointer.h"

namespace engine
{

// How a control shows its states. Colours multiply those of its graphics.
struct ControlLook
{
    Color over{1.06f, 1.06f, 1.06f, 1};
    Color pressed{0.92f, 0.92f, 0.94f, 1};
    Color disabled;
    float paleness = 0.85f; // while disabled: the share of its colours that gives way to grey
    float pressedScale = 0.94f, overScale = 1.02f;
    float duration = 0.09f; // seconds for a change of colour
};

class Control : public Component
{
    COMPONENT(Control)

public:
    bool interactable = true;
    ControlLook look;

    void SetInteractable(bool value) { interactable = value; }
    // It, and all groups above it.
    bool IsInteractable() const;
    bool IsPointerOver() const { return over > 0 || hovered; }
    bool IsPointerDown() const { return down > 0; }
    bool IsSelected() const; // the last one touched; a text field that is written into

    // For the engine. The mouse stands over it, not pressed: that shows, but raises no event.
    void SetHovered(bool on) { hovered = on; }
    // A step towards the look of its state. In real time: the interface lives on while the
    // game stands still.
    void Animate(float delta, bool reacts);
    Color ShownColor() const { return shownColor; }
    float ShownScale() const { return shownScale; }
    float ShownPaleness() const { return shownPaleness; }

protected:
    void OnDisable() override;
    void OnPointerEnter(const Pointer& pointer) override;
    void OnPointerExit(const Pointer& pointer) override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;

private:
    int over = 0, down = 0; // fingers
    Color shownColor;
    float shownScale = 1, scaleSpeed = 0, shownPaleness = 0;
    bool shown = false, hovered = false;
};

}

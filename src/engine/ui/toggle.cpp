/*
 * Keeps the state of a toggle, the rule that a group has one on, and the movement that shows it. A
 * tap goes through Flip and SetOn to SetSilently, which has the group switch the others off, so
 * their changed events come before this one's. OnFrame then moves the marks and the knob towards
 * isOn.
 */
#include "engine/ui/toggle.h"

#include "engine/core/time.h"
#include "engine/ui/toggle_group.h"

namespace engine
{

SCENE_FIELDS(Toggle, isOn, group, changed, onMark, offMark, knob, knobTravel)
SCENE_OPERATIONS(Toggle, SetOn, Flip, SetSilently)
SCENE_FIELDS(ToggleGroup, mayBeAllOff)
SCENE_OPERATIONS(ToggleGroup, SetAllOff)

void Toggle::OnEnable()
{
    if (group) group->toggles.push_back(*this);
    // Of several that begin on, the one enabled last stays on.
    if (group && isOn) group->SwitchOthersOff(*this);
    Show(1);
}

void Toggle::OnDisable()
{
    Control::OnDisable();
    if (group) std::erase(group->toggles, this);
}

// A full change takes a ninth of a second.
void Toggle::OnFrame() { Show(time::RealDelta() * 9); }

void Toggle::OnPointerClick(const Pointer&)
{
    // Binds taps only; SetOn and SetAllOff can still switch it off.
    const bool mayGoOff = !staysOn && (!group || group->mayBeAllOff);
    if (IsInteractable() && (!isOn || mayGoOff)) Flip();
}

void Toggle::SetOn(bool on)
{
    if (isOn == on) return;
    SetSilently(on);
    changed(on);
}

void Toggle::SetSilently(bool on)
{
    isOn = on;
    // The others do send changed. A toggle that is not running leaves this to OnEnable.
    if (on && group && IsRunning()) group->SwitchOthersOff(*this);
}

// Moves what shows the state a part of the way, 0..1.
void Toggle::Show(float way)
{
    // shownOn begins at -1, which is neither state, so the first call gets past this even when
    // off.
    if (shownOn == isOn) return;
    if (knob && !knobPlaced)
    {
        knobPlaced = true;
        // Taken once, before the first move; later it would include the travel.
        knobRest = knob->position;
    }
    shownOn = MoveToward(shownOn, isOn, way);
    // Slow at both ends: 0.25 becomes 0.156, 0.5 stays.
    const float eased = shownOn * shownOn * (3 - 2 * shownOn);
    if (onMark) onMark->SetOpacity(eased);
    if (offMark) offMark->SetOpacity(1 - eased);
    if (knob) knob->position = knobRest + knobTravel * eased;
}

Toggle* ToggleGroup::Current() const
{
    for (const Ref<Toggle>& toggle : toggles)
        if (toggle && toggle->IsOn()) return toggle;
    return nullptr;
}

void ToggleGroup::SetAllOff()
{
    // Goes through a copy, because a listener of changed may disable a toggle, which erases it
    // from the list.
    for (const Ref<Toggle>& toggle : std::vector(toggles))
        if (toggle) toggle->SetOn(false);
}

void ToggleGroup::SwitchOthersOff(const Toggle& on)
{
    for (const Ref<Toggle>& toggle : std::vector(toggles))
        if (toggle && toggle != &on) toggle->SetOn(false);
}

}

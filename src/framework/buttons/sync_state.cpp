#include "framework/buttons/sync_state.h"

#include "engine/ui/control.h"

namespace framework
{

SCENE_FIELDS(SyncState)
SCENE_FIELDS(SyncStateImageColors, DisabledColor, HighlightedColor, PressedColor, Images)
SCENE_FIELDS(SyncStateTextColors, DisabledTextColor, HighlightedTextColor, PressedTextColor, DisabledShadowColor,
             HighlightedShadowColor, PressedShadowColor, DisabledOutlineColor, HighlightedOutlineColor,
             PressedOutlineColor)

namespace
{
using State = SyncState::State;

Color Choose(State state, Color normal, Color highlighted, Color pressed, Color disabled)
{
    switch (state)
    {
    case State::Normal: return normal;
    case State::Highlighted: return highlighted;
    case State::Pressed: return pressed;
    case State::Disabled: return disabled;
    }
    return normal;
}
}

void SyncState::OnCreate() { StateChanged(shown = CurrentState()); }

void SyncState::OnFrame()
{
    const State now = CurrentState();
    if (now != shown) StateChanged(shown = now);
}

SyncState::State SyncState::CurrentState() const
{
    const auto* control = Get<Control>();
    if (!control) return State::Normal;
    if (!control->IsInteractable()) return State::Disabled;
    if (control->IsPointerOver()) return control->IsPointerDown() ? State::Pressed : State::Highlighted;
    return control->IsSelected() ? State::Highlighted : State::Normal;
}

void SyncStateImageColors::OnCreate()
{
    if (!Images.empty() && Images[0]) normal = Images[0]->color;
    SyncState::OnCreate();
}

void SyncStateImageColors::StateChanged(State state)
{
    for (Image* image : Images)
        if (image) image->color = Choose(state, normal, HighlightedColor, PressedColor, DisabledColor);
}

void SyncStateTextColors::OnCreate()
{
    auto add = [](Part& part, Text* text, Color color) {
        if (part.texts.empty()) part.normal = color;
        part.texts.push_back(text);
    };
    for (Text* text : Owner().GetAllInChildren<Text>(true))
    {
        add(letters, text, text->color);
        if (text->shadow.color.a > 0) add(shadows, text, text->shadow.color);
        if (text->outlineWidth > 0) add(outlines, text, text->outlineColor);
    }
    SyncState::OnCreate();
}

void SyncStateTextColors::StateChanged(State state)
{
    const Color letter = Choose(state, letters.normal, HighlightedTextColor, PressedTextColor, DisabledTextColor);
    const Color shadow = Choose(state, shadows.normal, HighlightedShadowColor, PressedShadowColor, DisabledShadowColor);
    const Color outline =
        Choose(state, outlines.normal, HighlightedOutlineColor, PressedOutlineColor, DisabledOutlineColor);
    for (Text* text : letters.texts)
        if (text) text->color = letter;
    for (Text* text : shadows.texts)
        if (text) text->shadow.color = shadow;
    for (Text* text : outlines.texts)
        if (text) text->outlineColor = outline;
}

}

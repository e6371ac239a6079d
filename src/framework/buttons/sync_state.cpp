#include "framework/buttons/sync_state.h"

#include "engine/ui/control.h"

namespace framework
{

SCENE_FIELDS(SyncStateImageColors, DisabledColor, HighlightedColor, PressedColor, Images)
SCENE_FIELDS(SyncStateTextColors, DisabledTextColor, HighlightedTextColor, PressedTextColor, DisabledShadowColor,
             HighlightedShadowColor, PressedShadowColor, DisabledOutlineColor, HighlightedOutlineColor,
             PressedOutlineColor)

namespace
{
using State = SyncState::State;

engine::Color Choose(State state, engine::Color normal, engine::Color highlighted, engine::Color pressed,
                     engine::Color disabled)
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
    const auto* control = Get<engine::Control>();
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
    for (engine::Image* image : Images)
        if (image) image->color = Choose(state, normal, HighlightedColor, PressedColor, DisabledColor);
}

void SyncStateTextColors::OnCreate()
{
    for (engine::Text* text : Owner().GetAllInChildren<engine::Text>(true)) texts.push_back(text);
    if (!texts.empty())
    {
        normalText = texts[0]->color;
        normalShadow = texts[0]->shadow.color;
        normalOutline = texts[0]->outlineColor;
    }
    SyncState::OnCreate();
}

void SyncStateTextColors::StateChanged(State state)
{
    const engine::Color color = Choose(state, normalText, HighlightedTextColor, PressedTextColor, DisabledTextColor);
    const engine::Color shadow =
        Choose(state, normalShadow, HighlightedShadowColor, PressedShadowColor, DisabledShadowColor);
    const engine::Color outline =
        Choose(state, normalOutline, HighlightedOutlineColor, PressedOutlineColor, DisabledOutlineColor);
    for (engine::Text* text : texts)
    {
        if (!text) continue;
        text->color = color;
        text->shadow.color = shadow;
        text->outlineColor = outline;
    }
}

}

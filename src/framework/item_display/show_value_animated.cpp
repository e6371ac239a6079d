#include "framework/item_display/show_value_animated.h"

#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(ShowValueAnimated, Text, LocalisationKey, Animator, UpdateMode)
SCENE_OPERATIONS(ShowValueAnimated, UpdateDisplay, UpdateCompleted)

void ShowValueAnimated::OnStart()
{
    if (!Text) Text = Get<engine::Text>();
    shown = before = GetLatestValue();
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &ShowValueAnimated::Write);
}

void ShowValueAnimated::ValueChanged(int value)
{
    if (UpdateMode == UpdateModeType::Queued && value != (next.empty() ? shown : next.back())) next.push_back(value);
}

void ShowValueAnimated::OnFrame()
{
    const int latest = GetLatestValue();
    // What is heard comes up to a frame later.
    const bool isHeardLater =
        latest != std::exchange(before, latest) && hearsChanges && UpdateMode == UpdateModeType::Queued;
    if (latest != (next.empty() ? shown : next.back()) && !isHeardLater)
    {
        if (UpdateMode != UpdateModeType::Queued) next.clear();
        next.push_back(latest);
        if (UpdateMode == UpdateModeType::Immediate) isAnimating = false;
    }
    if (!next.empty() && !isAnimating) ShowNext();
}

void ShowValueAnimated::ShowNext()
{
    if (!Animator || next.front() == shown) return UpdateDisplay();
    Animator->SetTrigger(next.front() > shown ? "Increased" : "Decreased");
    isAnimating = true;
}

void ShowValueAnimated::UpdateDisplay()
{
    if (next.empty()) return;
    shown = next.front();
    next.pop_front();
    Write();
}

void ShowValueAnimated::Write()
{
    if (!Text) return;
    const std::string format = LocalisationKey.empty() ? "{0}" : GlobalLocalisation::GetTextOrKey(LocalisationKey);
    Text->SetText(FormatText(format, {shown}));
}

}

/*
 * Keeps one of the toggles below it on: Gather finds them and listens to them, and their changes
 * come back through Select.
 */
#include "engine/ui/segmented_control.h"

namespace engine
{

SCENE_FIELDS(SegmentedControl, selected, mayBeNone, changed)
SCENE_OPERATIONS(SegmentedControl, Select, SelectSilently)

const std::vector<Ref<Toggle>>& SegmentedControl::Segments()
{
    Gather();
    return segments;
}

// Segments may be added and removed while the game runs.
void SegmentedControl::Gather()
{
    const std::vector<Toggle*> found = Owner().GetAllInChildren<Toggle>(true);
    // Runs every frame, so an unchanged list must end here.
    if (std::ranges::equal(found, segments, [](Toggle* a, const Ref<Toggle>& b) { return a == b.Get(); })) return;
    // The old listeners hold the old indices and must go before new ones are added.
    for (const Ref<Toggle>& segment : segments)
        if (segment) segment->changed.RemoveAllOf(this);
    segments.assign(found.begin(), found.end());
    for (int i = 0; i < static_cast<int>(segments.size()); ++i)
    {
        segments[i]->staysOn = !mayBeNone;
        segments[i]->changed.Add(this, [this, i](bool on) { Select(on ? i : -1); });
    }
    Show();
}

void SegmentedControl::Select(int index)
{
    const int before = selected;
    SelectSilently(index);
    if (selected != before) changed(selected);
}

void SegmentedControl::SelectSilently(int index)
{
    selected = index;
    // Gather shows the choice only when the list has changed, hence the Show after it.
    Gather();
    Show();
}

void SegmentedControl::Show()
{
    for (int i = 0; i < static_cast<int>(segments.size()); ++i)
        if (segments[i]) segments[i]->SetSilently(i == selected);
}

}

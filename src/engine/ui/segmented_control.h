// A row of segments of which one is chosen: tabs, choices that exclude each other. The segments are the
// toggles below it, in their order.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/toggle.h"

#include <vector>

namespace engine
{

class SegmentedControl : public Component
{
    COMPONENT(SegmentedControl)

public:
    int selected = -1;      // none; as it begins, from then on Select
    bool mayBeNone = false; // a tap on the chosen segment gives it up
    Event<int> changed;

    int Selected() const { return selected; }
    void Select(int index);
    void SelectSilently(int index);
    const std::vector<Ref<Toggle>>& Segments();

private:
    void OnEnable() override { Gather(); }
    void OnFrame() override { Gather(); }
    void Gather();
    void Show();

    std::vector<Ref<Toggle>> segments;
};

}

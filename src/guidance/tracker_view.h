// Shows how a tracker judges the car: "U-Turn" while it drives the other way, "ReDirecting" while another way is looked for.
#pragma once

#include "engine/ui/text.h"
#include "guidance/navigator.h"
#include "guidance/tracker.h"

namespace Tracker
{

class TrackerView : public Component
{
    COMPONENT_AS(TrackerView, "Tracker::TrackerView")

public:
    Ref<Text> StatusText;
    Ref<Object> StatusPanel;
    const ITrackerModel* model = nullptr; // lives as long as this does

    void Init(const ITrackerModel& watched) { model = &watched; }

private:
    void OnFrame() override;
};

}

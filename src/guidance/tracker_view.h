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

// For developers, in place of the arrows: it shows the tracker's judgement, and no way.
class DebugArrowView : public Tracker::TrackerView, public Navigator::INavigatorView
{
    COMPONENT(DebugArrowView)

public:
    void SetNavigatorModel(DynamicArrowModel* model) override;
    void SetRenderPath(std::vector<Vector3>) override {}
    void SetStartPoint(Object*) override {}
    void SetEndPoint(Object*) override {}
    void ShowPath(bool) override {}
    void UpdatePositions() override {}
};

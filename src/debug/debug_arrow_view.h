// In place of the arrows: it shows the tracker's judgement, and no way.
#pragma once

#include "guidance/tracker_view.h"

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

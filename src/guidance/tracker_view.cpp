#include "guidance/tracker_view.h"

#include "engine/core/field_types.h"
#include "guidance/dynamic_arrow_model.h"

SCENE_FIELDS(Tracker::TrackerView, StatusText, StatusPanel)
SCENE_NEEDS(Tracker::TrackerView, StatusText, StatusPanel)

void Tracker::TrackerView::OnFrame()
{
    constexpr float Backwards = 160; // degrees
    const bool isWrongWay = model && model->IsOffTrack() && model->DirectionFromTarget() >= Backwards;
    const bool isSearching = model && model->State() == Status::REDIRECTING;
    StatusText->text = isWrongWay ? "U-Turn" : isSearching ? "ReDirecting" : "";
    StatusPanel->SetActive(isWrongWay || isSearching);
}

#include "guidance/tracker.h"

#include "engine/core/log.h"
#include "engine/core/time.h"

namespace Tracker
{

float ITrackerModel::DirectionFromTarget() const { return Angle(targetPosition - currentPosition, CurrentDirection); }

float ITrackerModel::GetTimeRemainingForOffTrackAction() const
{
    return wanderTime - static_cast<float>(time::Now() - WanderStartTime);
}

void ITrackerModel::SetState(Status value)
{
    constexpr const char* Names[] = {"NONE", "ON_TRACK", "OFF_TRACK", "REDIRECTING", "REACHED"};
    if (std::exchange(state, value) != value)
        log::Debug("DYNAMIC ARROW TRACKING:- {}", Names[static_cast<size_t>(value)]);
}

TrackerController::TrackerController(ITrackerModel& model)
    : model(model), check(model.OnCurrentPositionChanged.Add(nullptr, [this] { CheckIfOnTrack(); }))
{
    model.SetState(Status::NONE);
}

TrackerController::~TrackerController() { model.OnCurrentPositionChanged.Remove(check); }

void TrackerController::StartTracking()
{
    model.SetState(Status::ON_TRACK);
    model.WanderStartTime = time::Now();
    prevDistanceToTarget = std::numeric_limits<float>::infinity();
    isTracking = true;
}

void TrackerController::CheckIfOnTrack()
{
    if (!isTracking || (!model.IsOnTrack() && !model.IsOffTrack())) return;
    if (model.IsOffTrack() && model.GetTimeRemainingForOffTrackAction() <= 0)
    {
        model.WanderStartTime = time::Now();
        model.SetState(Status::REDIRECTING);
        isTracking = false;
        return model.OnWentOffTrack();
    }
    const float distance = model.DistancefromTarget();
    if (distance >= model.wanderDistance || model.DirectionFromTarget() >= model.directionFromTargetLimit)
        model.SetState(Status::OFF_TRACK);
    else if (distance < prevDistanceToTarget) // only coming closer gives new grace
    {
        model.WanderStartTime = time::Now();
        model.SetState(Status::ON_TRACK);
    }
    prevDistanceToTarget = distance;
}

}

// Judges whether a car keeps to its way: too far from it, or headed elsewhere, it gets a time of grace, and then the tracker
// asks for another way and rests until that is there.
//
//     Tracker::TrackerController tracker(model);   // judges at each change of the model's position
//     model.OnWentOffTrack.Add(this, &Guide::FindNavigationPath);
//     tracker.StartTracking();
#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"

namespace Tracker
{

enum class Status { NONE, ON_TRACK, OFF_TRACK, REDIRECTING, REACHED };

// What is judged: where the car is, and what it should keep to.
class ITrackerModel
{
public:
    virtual ~ITrackerModel() = default;

    float wanderDistance = 0;           // metres at which the car is off its way
    float directionFromTargetLimit = 0; // degrees between its heading and the target at which it is, too
    float wanderTime = 0;               // seconds of grace

    Vector3 targetPosition, CurrentDirection;
    double WanderStartTime = 0; // when the grace began, in game time
    Event<> OnCurrentPositionChanged, OnWentOffTrack;
    Event<Vector3> OnTargetReached;

    virtual void SetCurrentPosition(Vector3 position) = 0;
    virtual float DistancefromTarget() const = 0;
    float DirectionFromTarget() const; // 0..180 degrees
    float GetTimeRemainingForOffTrackAction() const;

    Status State() const { return state; }
    void SetState(Status value);
    bool IsOnTrack() const { return state == Status::ON_TRACK; }
    bool IsOffTrack() const { return state == Status::OFF_TRACK; }

protected:
    Vector3 currentPosition;

private:
    Status state = Status::NONE;
};

// One fixed target. It raises nothing when the position changes.
class TrackerModel : public ITrackerModel
{
public:
    void SetCurrentPosition(Vector3 position) override { currentPosition = position; }
    float DistancefromTarget() const override { return glm::distance(currentPosition, targetPosition); }
};

class TrackerController
{
public:
    explicit TrackerController(ITrackerModel& model);
    virtual ~TrackerController();
    TrackerController(const TrackerController&) = delete;
    TrackerController& operator=(const TrackerController&) = delete;

    bool IsTracking() const { return isTracking; }
    void StartTracking();
    void StopTracking() { isTracking = false; } // the state stays
    void CheckIfOnTrack();

protected:
    ITrackerModel& model;
    float prevDistanceToTarget = std::numeric_limits<float>::infinity(); // at the last check

private:
    bool isTracking = false;
    const HandlerId check;
};

}

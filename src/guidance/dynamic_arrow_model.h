// A route display's settings, and the state of its route. Changes of position are turned into events here, to which the
// controller and the tracker answer. A setter raises them, so it may be called again before it returns.
#pragma once

#include "engine/core/assets.h"
#include "guidance/navigator.h"
#include "guidance/tracker.h"

#include <optional>
#include <span>

class DynamicArrowModel : public DataAsset, public Navigator::INavigatorModel, public Tracker::ITrackerModel
{
    SCENE_CLASS(DynamicArrowModel)

public:
    static constexpr const char *ResourcePath = "ArrowModel", *ResourcePath_minimap = "ArrowModel_minimap";

    float maximumNodeDetectDistance = 60; // metres from the car to where its route must have begun
    int arrowDrawPoints = 3;              // of the way, that are drawn at a time
    float heightOffset = 1;               // metres above the road
    float forwardHeadOffset = 10;         // metres before the car at which the line begins; less than distanceMargin
    bool includeStartPosition = true;     // it joins a car that stands beside the road; chosen by Init
    bool isMinimapView = false;           // all of the way is drawn, and so many points where less is left of it

    // Where one drives through the goal: the next one, and the way there, of which the beginning is shown.
    std::optional<Vector3> goesOnTo;
    std::vector<Vector3> wayOn;

    Vector3 ForwardDirection; // the car's
    size_t nextPoint = 0;     // of the way: those before it have been reached

    void Init(bool includeStartPos);

    void SetStartPosition(Vector3 position) override; // in steps of more than a metre
    void SetCurrentPosition(Vector3 position) override;
    bool IsPointInFrontOfStartPosition(Vector3 point) const;
    // The part of the way that the car may be on. Farther on, it may lead through the same place again.
    std::span<const Vector3> PathHere() const;
    Vector3 ClosestPointOnPath() const;        // zero without a way
    float DistancefromTarget() const override; // to the way, endless without one
};

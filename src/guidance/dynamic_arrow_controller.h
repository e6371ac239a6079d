// Finds the way from the car to the goal, shows what is left of it, and finds another one when the car has left it.
#pragma once

#include "guidance/dynamic_arrow_model.h"
#include "guidance/path_search.h"

class DynamicArrowController
{
public:
    DynamicArrowController(DynamicArrowModel& model, Navigator::INavigatorView& view);

    void
    FindNavigationPath(); // nothing while the last search is under way; where the car is there already, once it has left
    void StopTracking();  // and hides the way

    bool isFindingPath() const { return search.IsPending(); }
    float WayLeft() const; // metres
    bool IsGuiding() const { return isFindingPath() || tracker.IsTracking(); }

    // Of the way found last.
    static inline float PathDistance = 0; // miles
    static inline float Detour = 0; // metres that it is longer than what was left of the one before, to the same goal
    // One has been found.
    static inline Event<> PathFound;

private:
    city::LanePlace GetClosestNodePositionInFrontAndInProperLane() const;
    city::RoadGraph::Cost CostFrom(const city::LanePlace& from) const;
    bool HasPassed(const city::Lane& lane) const; // its end
    void FindPathCallback(std::vector<Vector3> path);
    void FindWayOn(const city::LanePlace& from);
    bool MayStillTurn() const;
    void UpdateRenderPath(Vector3 targetPosition);
    void ShowWay(std::vector<Vector3> left);

    DynamicArrowModel& model;
    Navigator::INavigatorView& view;
    Tracker::TrackerController tracker;
    PathSearch search, searchOn;
};

namespace RoadGraphExtensions
{
// Whether the lanes from there keep to the direction, give or take so many degrees.
bool AreAnyNodeConnectionsAlignedWithGivenDirection(const city::RoadGraph& graph, const city::LanePlace& node,
                                                    Vector3 direction, float AngleLimit);
}

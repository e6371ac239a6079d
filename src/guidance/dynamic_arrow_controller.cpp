/*
 * Turns the car's position and the goal into a list of points in the model, hands the part still
 * ahead to the view and starts the tracker on it. From then on the model's events drive it: a
 * reached point shortens the line, and leaving the way starts a new search unless the turn can
 * still be put right. Searches answer through callbacks, so what may have changed meanwhile is
 * looked at again there. Where the goal is driven through, a second search adds the way on from
 * it.
 */
#include "guidance/dynamic_arrow_controller.h"

#include "engine/core/log.h"
#include "guidance/forbidden_turn.h"
#include "guidance/route_line.h"
#include "guidance/way_in.h"
#include "vehicle/drive/led_way.h"

#include <algorithm>

using city::LanePlace;
using city::RoadGraph;

namespace
{
constexpr float Anywhere = 2000; // metres: as far as the city reaches

// Where one leaves the road for a goal.
LanePlace OnRoadBeside(const RoadGraph& roads, Vector3 goal)
{
    // A goal with a way in is entered at its gate, so the road is left beside the gate, even if
    // another lane is nearer to the goal itself.
    const WayIn* park = WayIn::To(goal);
    return roads.NearestLane(park ? park->Gate() : goal, {}, Anywhere);
}

RoadGraph::Cost CostWithout(std::vector<int> closed)
{
    if (closed.empty()) return {};
    // A lane's index is its offset from the first one in the graph's vector, so this works only
    // for lanes passed by reference out of the current graph, not for copies. A closed lane costs
    // -1 in place of its seconds.
    return [first = RoadGraph::Current()->lanes.data(), closed = std::move(closed)](const city::Lane& lane) {
        return std::ranges::count(closed, static_cast<int>(&lane - first)) > 0 ? -1 : lane.Seconds();
    };
}
}

bool RoadGraphExtensions::AreAnyNodeConnectionsAlignedWithGivenDirection(const RoadGraph& graph, const LanePlace& node,
                                                                         Vector3 direction, float AngleLimit)
{
    return Angle(graph.WayOf(node), direction) <= AngleLimit;
}

DynamicArrowController::DynamicArrowController(DynamicArrowModel& model, Navigator::INavigatorView& view)
    : model(model), view(view), tracker(model)
{
    // Tracking again keeps the old way; a search replaces it.
    model.OnWentOffTrack.Add(nullptr, [this] { MayStillTurn() ? tracker.StartTracking() : FindNavigationPath(); });
    model.OnTargetReached.Add(nullptr, [this](Vector3 target) { UpdateRenderPath(target); });
}

void DynamicArrowController::FindNavigationPath()
{
    if (model.isStartEndCloseEnough()) return tracker.StartTracking(); // whoever doesn't stop there drives past it
    const RoadGraph* roads = RoadGraph::Current();
    // A request during a search is dropped, not queued. The callback makes up for it by comparing
    // the goal once more.
    if (isFindingPath() || !roads) return;
    view.ShowPath(false);
    const LanePlace from = GetClosestNodePositionInFrontAndInProperLane();
    const Vector3 end = model.EndPosition();
    const LanePlace to = OnRoadBeside(*roads, end);
    search.Ask(
        from, to,
        [=, this](const city::Route* way) {
            // The answer leads to the goal as it was when asked for. If that has moved by more
            // than the margin since, the answer is thrown away and the search begins anew.
            const bool hasMoved = glm::distance(end, model.EndPosition()) > model.distanceMargin;
            if (hasMoved) return FindNavigationPath();
            // The line was hidden before the search and stays so, while the model keeps its old
            // points.
            if (!way) return;
            FindPathCallback(LineOf(*roads, *way, from, to, end));
            FindWayOn(to);
        },
        CostFrom(from));
}

void DynamicArrowController::FindWayOn(const LanePlace& from)
{
    // Cleared before anything else, so that a way on from an earlier goal is never drawn behind
    // the new one.
    model.wayOn.clear();
    if (!model.goesOnTo) return;
    const RoadGraph* roads = RoadGraph::Current();
    const LanePlace to = OnRoadBeside(*roads, *model.goesOnTo);
    searchOn.Ask(
        from, to,
        [=, this, end = *model.goesOnTo](const city::Route* way) {
            if (!way || model.navigationPath.empty()) return;
            model.wayOn = LineOf(*roads, *way, from, to, end);
            const std::vector<Vector3>& path = model.navigationPath;
            // The points are the same as before, but setting them again makes the view fill its
            // free room from wayOn. The car may have gone on during this search, hence the start
            // at nextPoint and not at the first point.
            ShowWay({path.begin() + static_cast<ptrdiff_t>(model.nextPoint), path.end()});
        },
        CostWithout(ForbiddenTurn::Ways()));
}

// A turn that was too wide can still be put right, in the junction and near the way.
bool DynamicArrowController::MayStillTurn() const
{
    constexpr float Near = 20; // metres
    const RoadGraph* roads = RoadGraph::Current();
    const LanePlace here = roads ? roads->NearestLane(model.StartPosition()) : LanePlace();
    // Without a way the distance is infinite, so the answer is no and a new search follows.
    return here && roads->lanes[here.lane].junction != city::None && model.DistancefromTarget() < Near;
}

// Forbidden turns are closed, and the ways through the junction that the car has missed: their ends lie behind it.
city::RoadGraph::Cost DynamicArrowController::CostFrom(const LanePlace& from) const
{
    const RoadGraph& roads = *RoadGraph::Current();
    std::vector<int> closed = ForbiddenTurn::Ways();
    // A place at the very end of a lane is what GetClosestNodePositionInFrontAndInProperLane gives
    // for a car in a junction. Only then is the choice among the next lanes still open, and those
    // whose ends lie behind the car have to be left out, for the neighbouring lanes too.
    if (from && from.distance >= roads.lanes[from.lane].line.Length())
        for (const int lane : roads.LanesBeside(from.lane))
            std::ranges::copy_if(roads.lanes[lane].next, std::back_inserter(closed),
                                 [&](int way) { return HasPassed(roads.lanes[way]); });
    return CostWithout(std::move(closed));
}

bool DynamicArrowController::HasPassed(const city::Lane& lane) const
{
    // Only the end counts: a lane that bends away beside the car is still open while its end lies
    // in the half plane before it.
    const Vector3 end = lane.line.At(lane.line.Length());
    return glm::dot(end - model.StartPosition(), model.ForwardDirection) < 0;
}

// The lane that the car is in, a little ahead of it: where no lane leads its way, the nearest one.
LanePlace DynamicArrowController::GetClosestNodePositionInFrontAndInProperLane() const
{
    constexpr float SameWay = 80; // degrees
    const RoadGraph& roads = *RoadGraph::Current();
    const Vector3 car = model.StartPosition(), way = model.ForwardDirection;
    const LanePlace ahead = roads.NearestLane(car + Normalized(way) * model.minimumNodeDetectDistance, way,
                                              model.maximumNodeDetectDistance);
    using RoadGraphExtensions::AreAnyNodeConnectionsAlignedWithGivenDirection;
    // The lane found ahead may lead across the car's way. With no lane, or one more than 80
    // degrees off, the search goes out from the car itself and without a near limit.
    if (!ahead || !AreAnyNodeConnectionsAlignedWithGivenDirection(roads, ahead, way, SameWay))
        return roads.NearestLane(car, way, Anywhere);
    // In a junction the car may still take another way than the nearest one.
    const city::Lane& lane = roads.lanes[ahead.lane];
    if (lane.junction == city::None || lane.before.empty() || HasPassed(lane)) return ahead;
    // The route starts at the end of the lane before the junction, so that the search can choose
    // among all ways that go on from there. The distance equals the lane's length, which is the
    // sign CostFrom looks for.
    return {lane.before[0], roads.lanes[lane.before[0]].line.Length()};
}

void DynamicArrowController::FindPathCallback(std::vector<Vector3> path)
{
    constexpr float Miles = 0.000621f; // in a metre
    const std::vector<Vector3>& old = model.navigationPath;
    // The old way's last point stands for its goal. With another goal the lengths can't be
    // compared, and Detour is 0.
    const bool isSameGoal = !old.empty() && glm::distance(old.back(), path.back()) <= model.distanceMargin;
    const float length = city::Curve(path).Length();
    // With 700 metres left of the old way and 900 in the new one, this is 200; a shorter new way
    // gives a negative number. It has to be worked out before the new path is moved in, since old
    // refers to the model's own vector.
    Detour =
        isSameGoal
            ? length -
                  city::Curve(std::vector(old.begin() + static_cast<ptrdiff_t>(model.nextPoint), old.end())).Length()
            : 0;
    PathDistance = length * Miles;
    log::Debug("Path Distance in miles {}", PathDistance);
    model.navigationPath = std::move(path);
    // An index into the old way means nothing in the new one. It must be reset before
    // ClosestPointOnPath, which looks only at the points around it.
    model.nextPoint = 0;
    ShowWay(model.navigationPath);
    model.targetPosition = model.ClosestPointOnPath();
    tracker.StartTracking();
    // Raised last, so listeners find the distance, the detour and the new way already in place.
    PathFound();
}

void DynamicArrowController::UpdateRenderPath(Vector3 targetPosition)
{
    const std::vector<Vector3>& path = model.navigationPath;
    if (isFindingPath() || path.empty() || model.isStartEndCloseEnough()) return;
    const auto here = model.PathHere();
    // The point is looked for by its exact value, and only around the car, since a way that
    // crosses itself may hold the same place twice.
    const auto reached = std::ranges::find(here, targetPosition);
    if (reached == here.end()) return;
    // The span lies inside the path's own memory, so the difference of addresses is the index.
    // Further points already within reach are skipped in one go: if point 9 was reached and 10 and
    // 11 are as near, 12 is next. The last point is never passed.
    auto next = path.begin() + (&*reached - path.data());
    while (model.isReachedToPoint(*next) && next + 1 != path.end()) ++next;
    model.nextPoint = static_cast<size_t>(next - path.begin());
    model.targetPosition = *next;
    ShowWay({next, path.end()});
}

void DynamicArrowController::ShowWay(std::vector<Vector3> left)
{
    // The minimap's controller runs through here as well, but only the road display may set the
    // shared ledWay. The copy must be made before the points are moved into the view.
    if (!model.isMinimapView) ledWay = left;
    view.SetRenderPath(std::move(left));
    view.ShowPath(true);
}

float DynamicArrowController::WayLeft() const
{
    const std::vector<Vector3>& path = model.navigationPath;
    // Measured from the next point, so the stretch between the car and that point is not in it.
    return city::Curve({path.begin() + static_cast<ptrdiff_t>(model.nextPoint), path.end()}).Length();
}

void DynamicArrowController::StopTracking()
{
    // Both searches are dropped first, so that no late answer shows the line again after it was
    // hidden.
    search.Drop();
    searchOn.Drop();
    model.wayOn.clear();
    ledWay.clear();
    model.SetState(Tracker::Status::REACHED);
    tracker.StopTracking();
    view.ShowPath(false);
}

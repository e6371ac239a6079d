/*
 * Turns new positions of the car into events, and answers where on the way it is. Each search
 * along the way looks only at a window of points around nextPoint, which the controller moves on.
 * Init has to come before anyone listens, as it clears the events.
 */
#include "guidance/dynamic_arrow_model.h"

#include "engine/core/field_types.h"

#include <algorithm>

SCENE_FIELDS(DynamicArrowModel, minimumNodeDetectDistance, maximumNodeDetectDistance, distanceMargin, wanderDistance,
             wanderTime, directionFromTargetLimit, arrowDrawPoints, heightOffset, forwardHeadOffset, isMinimapView)

void DynamicArrowModel::Init(bool includeStartPos)
{
    includeStartPosition = includeStartPos;
    navigationPath.clear();
    for (Event<>* event : {&OnWentOffTrack, &OnEndPositionChanged, &OnEndPositionReached, &OnStartPositionChanged,
                           &OnCurrentPositionChanged})
        event->Clear();
    OnTargetReached.Clear();
}

void DynamicArrowModel::SetStartPosition(Vector3 position)
{
    if (glm::distance(startPosition, position) <= 1) return;
    // Raised before the change, so listeners still read the old position. The events further down
    // see the new one.
    OnStartPositionChanged();
    startPosition = position;
    if (isStartEndCloseEnough()) OnEndPositionReached();
    // The goal is left to OnEndPositionReached. If the target was not reached, the car may have
    // cut a corner and be at another point of the way, which is tried next.
    if (isReachedToPoint(targetPosition) && targetPosition != endPosition) return OnTargetReached(targetPosition);
    const Vector3 closest = ClosestPointOnPath();
    if (closest != Vector3(0) && isReachedToPoint(closest) && closest != endPosition) OnTargetReached(closest);
}

void DynamicArrowModel::SetCurrentPosition(Vector3 position)
{
    if (position == currentPosition) return;
    OnCurrentPositionChanged(); // listeners still see where the car was
    currentPosition = position;
}

bool DynamicArrowModel::IsPointInFrontOfStartPosition(Vector3 point) const
{
    // 0.2 is the cosine of about 78 degrees. A point 10 metres ahead and 40 to the side gives 0.24
    // and counts as in front; at 60 to the side it is 0.16 and does not.
    return glm::dot(Normalized(point - startPosition), Normalized(ForwardDirection)) > 0.2f;
}

std::span<const Vector3> DynamicArrowModel::PathHere() const
{
    constexpr size_t Behind = 6, Ahead = 30; // points
    // Both numbers are unsigned, so no more than nextPoint itself is taken off. With nextPoint 10
    // in a way of 100 points, the window is 4 to 39; with nextPoint 4 it starts at 0.
    const size_t first = nextPoint - std::min(nextPoint, Behind);
    return std::span(navigationPath).subspan(first, std::min(navigationPath.size(), nextPoint + Ahead) - first);
}

Vector3 DynamicArrowModel::ClosestPointOnPath() const
{
    const auto here = PathHere();
    const auto closest =
        std::ranges::min_element(here, {}, [&](Vector3 point) { return glm::distance(currentPosition, point); });
    return closest == here.end() ? Vector3(0) : *closest;
}

float DynamicArrowModel::DistancefromTarget() const
{
    // Measured to the nearest point, not to the line between two, so it is above zero even on the
    // way where points lie apart.
    return navigationPath.empty() ? std::numeric_limits<float>::infinity()
                                  : glm::distance(currentPosition, ClosestPointOnPath());
}

/*
 * Feeds the car's position to the model each frame while the line is shown, and builds the line
 * anew from the points that the controller has set. ConfigureRenderPath chooses, bends and raises
 * the points whenever the way changes; Draw then cuts them to where the car is now. Events raised
 * by the update may replace the points, so drawing comes after it.
 */
#include "guidance/dynamic_arrow_view.h"

#include "city/curve.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "guidance/people_ahead.h"
#include "guidance/way_around.h"

#include <algorithm>

SCENE_FIELDS(DynamicArrowView, arrowRenderer)
SCENE_NEEDS(DynamicArrowView, arrowRenderer)

void DynamicArrowView::SetStartPoint(Object* car)
{
    startPoint = car;
    UpdatePositions();
}

void DynamicArrowView::SetEndPoint(Object* goal)
{
    endPoint = goal;
    UpdatePositions();
}

void DynamicArrowView::SetRenderPath(std::vector<Vector3> path)
{
    renderPath = std::move(path);
    ConfigureRenderPath();
}

void DynamicArrowView::ShowPath(bool toShow)
{
    isRendering = toShow;
    // Drawn at once, since OnFrame does nothing while hidden and would leave the old line
    // standing.
    Draw();
}

void DynamicArrowView::OnFrame()
{
    if (!isRendering) return;
    UpdatePositions();
    Draw();
}

void DynamicArrowView::UpdatePositions()
{
    if (!arrowModel || !startPoint || !endPoint) return;
    const Vector3 position = startPoint->Position(), way = startPoint->Forward();
    // The direction goes first: the setters below raise events, and a search started from them
    // reads it.
    arrowModel->ForwardDirection = way;
    arrowModel->SetStartPosition(position);
    arrowModel->SetEndPosition(endPoint->Position());
    arrowModel->SetCurrentPosition(position);
    arrowModel->CurrentDirection = way;
}

void DynamicArrowView::ConfigureRenderPath()
{
    constexpr ptrdiff_t Passed = 6; // points that lie behind the line's beginning, which glides along between them
    pathToDraw.clear();
    if (!arrowModel || renderPath.empty()) return;
    const std::vector<Vector3>& whole = arrowModel->navigationPath;
    // What is left is the tail of the whole way, so its first point is found by counting back from
    // the end. With 30 of 100 points left that is number 70, and points 64 to 69 are put before
    // it; near the beginning there are fewer.
    const auto next = whole.end() - std::ssize(renderPath);
    pathToDraw.assign(next - std::min(Passed, next - whole.begin()), next);
    const auto drawn = static_cast<size_t>(arrowModel->arrowDrawPoints);
    const size_t most = arrowModel->isMinimapView ? std::max(renderPath.size(), drawn) : drawn;
    const auto end = renderPath.begin() + static_cast<ptrdiff_t>(std::min(most, renderPath.size()));
    pathToDraw.insert(pathToDraw.end(), renderPath.begin(), end);
    // Taken before the way on is added and before points are bent or raised. Draw counts the
    // picture's start from the end of the way, which stays put when passed points drop out at the
    // front. The second curve starts at the last drawn point, so that no stretch is missed.
    toEnd = city::Curve(pathToDraw).Length() + city::Curve({end - 1, renderPath.end()}).Length();
    const std::vector<Vector3>& on = arrowModel->wayOn;
    // The way on gets only the room that the way itself leaves: with 20 points to draw and 12
    // left, 8 are added; with 20 or more left, none.
    const size_t room = std::min(most - std::min(most, renderPath.size()), on.size());
    pathToDraw.insert(pathToDraw.end(), on.begin(), on.begin() + static_cast<ptrdiff_t>(room));
    for (Vector3& point : pathToDraw)
    {
        for (const auto& thing : WayAround::All())
            if (thing) thing->Bend(point);
        point.y += arrowModel->heightOffset;
    }
}

void DynamicArrowView::Draw()
{
    std::vector<Vector3>& line = arrowRenderer->points;
    line.clear();
    if (!isRendering || pathToDraw.size() < 2 || !startPoint) return;
    constexpr size_t Near = 14; // points, among which the car is
    // The car is looked for only at the beginning, so that a later part of the way that comes by
    // the same place can't catch the line.
    const auto far = pathToDraw.begin() + static_cast<ptrdiff_t>(std::min(Near, pathToDraw.size()));
    const city::Curve near({pathToDraw.begin(), far});
    // Raised like the points, so that the height doesn't count as distance from the way.
    const Vector3 car = startPoint->Position() + Up * arrowModel->heightOffset, way = startPoint->Forward();
    const auto [passed, apart, right] = near.NearestTo(car);
    // Before the way begins, the line goes straight on into it.
    const float before = passed > 0 ? 0 : glm::dot(car - pathToDraw[0], near.WayAt(0)),
                gap = arrowModel->forwardHeadOffset;
    // With the car 4 metres before the first point and a gap of 10, the line begins 6 metres into
    // the way. The margin limits how far back it may start.
    float begin = passed + std::max(before, -arrowModel->distanceMargin) + gap;
    city::Curve join;
    // Metres of the way that a bow from the car takes the place of: fewer out of a bay, behind which a tree may stand.
    const float bow = Lerp(8, 5, Clamp01((apart - 1) / 2));
    // If the point where the bow would end is not in front of the car, there is no bow, as it
    // would have to turn back.
    if (arrowModel->includeStartPosition && arrowModel->IsPointInFrontOfStartPosition(near.At(begin + bow)))
    {
        begin += bow;
        join = city::Bow(car + way * gap, way, near.At(begin), near.WayAt(begin));
    }
    line = join.Points();
    // The start may lie beyond these first points; the larger of the two keeps the part's end from
    // coming before its beginning.
    const std::vector<Vector3> ahead = near.Part(begin, std::max(near.Length(), begin)).Points();
    line.insert(line.end(), ahead.begin(), ahead.end());
    line.insert(line.end(), far, pathToDraw.end());
    // The arrows lie still on the road while the car drives over them.
    arrowRenderer->pictureStart = begin - join.Length() - toEnd;
    if (!arrowModel->isMinimapView) EndBeforePeople();
}

// Against a row of bright arrows one hardly sees children.
void DynamicArrowView::EndBeforePeople()
{
    constexpr float Beside = 1.5f, Gap = 1.5f, Speed = 60; // metres; metres per second
    const city::Curve line(arrowRenderer->points);
    float free = line.Length();
    // A person 20 metres along and within 1.5 metres of the line ends it at 18.5. For one closer
    // than the gap it has no length at all.
    for (const Vector3& person : people_ahead::places)
        if (const auto [distance, apart, right] = line.NearestTo(person); apart < Beside)
            free = std::min(free, std::max(distance - Gap, 0.0f));
    const float step = Speed * time::Delta();
    // The end glides to its place by at most one step a frame, both ways. The smaller of shown and
    // the length is needed for shrinking, as shown starts out infinite and the line may have
    // become shorter since.
    shown = Clamp(free, std::min(shown, line.Length()) - step, shown + step);
    if (shown < line.Length()) arrowRenderer->points = line.Part(0, shown).Points();
}

/*
 * Moves a content box within the window above it. The content's own position is the only record of
 * how far it is scrolled: SpanOf reads it anew in the window's space, and Overshoot tells how much
 * of a move must be taken back. Drags, the wheel, the bars and CenterOn all end in Move.
 * OnLateFrame measures the speed during a drag and spends it in Glide afterwards, then updates the
 * bars and reports a changed position.
 */
#include "engine/ui/scroll_view.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/ui/scrollbar.h"

namespace engine
{

SCENE_FIELDS(ScrollView, content, horizontal, vertical, ends, inertia, slowing, elasticity, wheelStep, horizontalBar,
             verticalBar, changed)
SCENE_NEEDS(ScrollView, content)
SCENE_OPERATIONS(ScrollView, CenterOn, Stop)

namespace
{
// Beyond its end, content follows the finger less and less.
float Rubber(float overshoot, float window)
{
    // Grows ever slower and never reaches the window's size: 100 units too far in a window of 400
    // show as about 48.
    return (1 - 1 / (std::abs(overshoot) * 0.55f / window + 1)) * window * (overshoot < 0 ? -1.0f : 1.0f);
}
}

void ScrollView::OnEnable()
{
    for (int axis : {0, 1})
        if (Scrollbar* bar = axis ? verticalBar : horizontalBar)
            bar->changed.Add(this, [this, axis](float value) {
                Vector2 position = NormalizedPosition();
                // Replaces one axis only, so that the other keeps its place.
                position[axis] = value;
                SetNormalizedPosition(position);
            });
}

void ScrollView::OnDisable()
{
    // Without this, enabling again would add a second listener to each bar.
    for (Scrollbar* bar : {horizontalBar.Get(), verticalBar.Get()})
        if (bar) bar->changed.RemoveAllOf(this);
    finger.reset();
    Stop();
}

Box* ScrollView::Window() const
{
    // Null without content, so callers that have checked Window may use the content too.
    const Object* above = content ? content->Owner().Parent() : nullptr;
    return above ? above->GetInParents<Box>() : nullptr;
}

// As the screen has it, also where the content is read from the right.
Vector2 ScrollView::Place() const { return content->position * Vector2(content->IsTurned() ? -1 : 1, 1); }
void ScrollView::Move(int axis, float way) { content->MoveBy(axis ? Vector2(0, way) : Vector2(way, 0)); }

ScrollView::Span ScrollView::SpanOf(int axis) const
{
    const Rect window = Window()->Area(), area = content->Area();
    const float scale = content->Owner().LocalScale()[axis], at = content->Owner().LocalPosition()[axis];
    Span span;
    span.windowBegin = axis ? window.y : window.x;
    span.windowEnd = span.windowBegin + window.Size()[axis];
    span.begin = at + (axis ? area.y : area.x) * scale;
    span.end = span.begin + area.Size()[axis] * scale;
    // Content that is smaller than the window stays where its pivot puts it.
    if (const float spare = -span.Hidden(); spare > 0)
    {
        // Content of 300 in a window of 400 with its pivot at 0.5 has 50 added on both sides. The
        // span is then as long as the window, and nothing is hidden. Turned content has its pivot
        // mirrored.
        const float before = axis == 0 && content->IsTurned() ? 1 - content->Pivot().x : content->Pivot()[axis];
        span.begin -= spare * before;
        span.end += spare * (1 - before);
    }
    return span;
}

float ScrollView::Span::Overshoot(float move) const
{
    // The result has the sign of the correction, to be added to the move. With the window at 0 to
    // 400 and the content at -600 to 400, a move of -50 gives 50. This relies on a span no shorter
    // than the window, so that only one end can fall short.
    if (begin + move > windowBegin) return windowBegin - begin - move;
    return std::max(0.0f, windowEnd - end - move);
}

Vector2 ScrollView::NormalizedPosition() const
{
    Vector2 position{0};
    if (!Window()) return position;
    for (int axis : {0, 1})
    {
        const Span span = SpanOf(axis);
        // With the window at 0 to 400 and the content at -150 to 850, 600 are hidden and the
        // result is 0.25. Beyond the ends it leaves 0..1.
        position[axis] = span.Hidden() > 0.01f ? (span.windowBegin - span.begin) / span.Hidden() : 0;
    }
    return position;
}

void ScrollView::SetNormalizedPosition(Vector2 position)
{
    if (!Window()) return;
    for (int axis : {0, 1})
    {
        const Span span = SpanOf(axis);
        if (span.Hidden() > 0.01f) Move(axis, span.windowBegin - position[axis] * span.Hidden() - span.begin);
    }
}

void ScrollView::CenterOn(const Box& element)
{
    if (!Window()) return;
    const Rect area = element.Area();
    const Vector2 middle = Window()->FromScreen(element.ToScreen(area.Center()));
    for (int axis : {0, 1})
    {
        if (!Moves(axis)) continue;
        const float move = Window()->Area().Center()[axis] - middle[axis];
        // Adding the overshoot cuts the move off at the end.
        Move(axis, ends == Ends::Open ? move : move + SpanOf(axis).Overshoot(move));
    }
    if (ends != Ends::Open)
        log::Debug("Clamped normalized position: ({}, {})", NormalizedPosition().x, NormalizedPosition().y);
    // A glide still under way would carry the element off again.
    Stop();
}

void ScrollView::Roll(Vector2 notches)
{
    if (!Window() || IsDragged()) return;
    Vector2 way(-notches.x, -notches.y);
    if (!vertical) way.x += notches.y; // an ordinary wheel turns one way only
    for (int axis : {0, 1})
    {
        if (!Moves(axis)) continue;
        const float move = way[axis] * wheelStep;
        // Even elastic ends stop the wheel, as no finger holds the content beyond them.
        Move(axis, ends == Ends::Open ? move : move + SpanOf(axis).Overshoot(move));
    }
    Stop();
}

void ScrollView::OnDragBegin(const Pointer& pointer)
{
    if (!Window() || IsDragged()) return;
    finger = pointer.finger;
    // Counts from before the latest movement, so that this first bit of the way isn't lost.
    dragStart = Window()->FromScreen(pointer.position - pointer.delta);
    contentStart = lastPosition = Place();
}

void ScrollView::OnDragEnd(const Pointer& pointer)
{
    // The speed stays, for Glide to use.
    if (finger == pointer.finger) finger.reset();
}

void ScrollView::OnDrag(const Pointer& pointer)
{
    if (!Window() || finger != pointer.finger) return;
    const Vector2 way = Window()->FromScreen(pointer.position) - dragStart;
    for (int axis : {0, 1})
    {
        if (!Moves(axis)) continue;
        const Span span = SpanOf(axis);
        // Measured from the start of the drag and not from the last event, so that the content
        // meets the finger again after an overshoot.
        float move = contentStart[axis] + way[axis] - Place()[axis];
        const float overshoot = ends == Ends::Open ? 0 : span.Overshoot(move);
        move += overshoot;
        // The move now stops at the end. This lets it out again by the damped part, against the
        // direction of the correction.
        if (ends == Ends::Elastic && overshoot != 0) move -= Rubber(overshoot, span.windowEnd - span.windowBegin);
        Move(axis, move);
    }
}

void ScrollView::Glide(int axis, float delta)
{
    float& speed = velocity[axis];
    const float overshoot = ends == Ends::Open ? 0 : SpanOf(axis).Overshoot(0);
    if (overshoot != 0 && ends == Ends::Elastic)
    {
        // The target is the whole way back, the result this frame's part of it. Inertia stays out
        // of it until the content is within its ends.
        Move(axis, SmoothDamp(0, overshoot, speed, elasticity, delta));
        return;
    }
    // The power makes the slowing independent of the frame rate: two frames of half a second leave
    // 0.367 each, together 0.135.
    speed *= inertia ? std::pow(slowing, delta) : 0;
    if (std::abs(speed) < 1) speed = 0;
    const float move = speed * delta;
    // Elastic content may glide past its end here and is pulled back from the next frame on.
    const float back = ends == Ends::Hard ? SpanOf(axis).Overshoot(move) : 0;
    if (back != 0) speed = 0;
    Move(axis, move + back);
}

// In real time: menus scroll while the game stands still.
void ScrollView::OnLateFrame()
{
    const float delta = time::RealDelta();
    if (!Window() || delta <= 0) return;
    if (IsDragged())
        velocity = Lerp(velocity, (Place() - lastPosition) / delta, delta * 10);
    else
        for (int axis : {0, 1})
            if (Moves(axis)) Glide(axis, delta);
    lastPosition = Place();
    ShowBars();
    // Comparing positions also catches moves made from outside by setting the content's position.
    if (const Vector2 position = NormalizedPosition(); position != std::exchange(reported, position)) changed(position);
}

void ScrollView::ShowBars()
{
    for (int axis : {0, 1})
        if (Scrollbar* bar = axis ? verticalBar : horizontalBar)
        {
            const Span span = SpanOf(axis);
            // Silently, or the bar would raise its event and move the content in turn.
            bar->SetSilently(NormalizedPosition()[axis], (span.windowEnd - span.windowBegin) / (span.end - span.begin));
        }
}

}

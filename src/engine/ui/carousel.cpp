/*
 * Two places drive it: selected, a whole index that input changes at once, and shown, a fraction
 * that follows. Taps, keys, the wheel and the end of a drag go through Select, which raises
 * changed only for a new index. OnLateFrame glides shown towards selected unless a finger holds
 * it, and Arrange then derives each child's position, size and opacity from its distance to shown.
 * While finger is set, OnDrag moves shown directly.
 */
#include "engine/ui/carousel.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/group.h"
#include "engine/ui/interface.h"

namespace engine
{

SCENE_FIELDS(Carousel, selected, vertical, endless, reach, pitch, sideScale, sideOpacity, glide, keys, changed)
SCENE_OPERATIONS(Carousel, Select, SelectSilently, Next, Previous)

int Carousel::Count() const { return static_cast<int>(Owner().Children().size()); }

void Carousel::OnEnable()
{
    // Each button keeps the index its element has now; children added or reordered later count
    // from the next enabling.
    for (int i = 0; i < Count(); ++i)
        if (auto* button = Owner().Children()[static_cast<size_t>(i)]->Get<Button>())
            button->clicked.Add(this, [this, i] { Select(i); });
    shown = static_cast<float>(selected);
    Arrange();
}

void Carousel::OnDisable()
{
    for (const auto& element : Owner().Children())
        if (auto* button = element->Get<Button>()) button->clicked.RemoveAllOf(this);
    finger.reset();
}

void Carousel::Select(int index)
{
    const int before = selected;
    SelectSilently(index);
    if (selected != before) changed(selected);
}

void Carousel::SelectSilently(int index)
{
    if (index >= 0 && index < Count()) selected = index;
}

void Carousel::Step(int step)
{
    // Endless with 5 elements and 0 selected, a step of -1 gives (0 - 1 + 5) % 5 = 4. Otherwise
    // SelectSilently drops an index past either end.
    if (const int count = Count()) Select(endless ? (selected + step % count + count) % count : selected + step);
}

void Carousel::Roll(Vector2 notches)
{
    const float way = notches.x - notches.y;
    if (way != 0 && !finger) Step(way > 0 ? 1 : -1);
}

void Carousel::OnFrame()
{
    if (ui::IsWriting() || keys.size() != 2) return;
    const int key = input::WasKeyTyped(keys[1]) - input::WasKeyTyped(keys[0]);
    const Box* box = Get<Box>(); // none in damaged data
    const int step = !vertical && box && box->TurnsContent() ? -key : key;
    if (step && ui::FreePointOf(Owner())) Step(step);
}

float Carousel::WayTo(float place) const
{
    // Endless, the way wraps to half a round at most: with 5 elements and 0 shown, place 4 gives
    // 6.5, wrapped 1.5, less 2.5 is -1, just before the first.
    const float way = place - shown, count = static_cast<float>(Count());
    return endless ? Repeat(way + count / 2, count) - count / 2 : way;
}

// In real time: menus move while the game stands still.
void Carousel::OnLateFrame()
{
    // In glide seconds 1 - exp(-2), about 86 percent of the way, is covered at whatever frame
    // rate.
    const float delta = time::RealDelta();
    if (finger)
        speed *= std::exp(-delta / 0.1f); // a finger that rests doesn't flick
    else
        shown += WayTo(static_cast<float>(selected)) * (1 - std::exp(-2 * delta / glide));
    Arrange();
}

void Carousel::Arrange()
{
    for (int i = 0; i < Count(); ++i)
    {
        Object& element = *Owner().Children()[static_cast<size_t>(i)];
        const float way = WayTo(static_cast<float>(i)), side = Clamp01(std::abs(way));
        if (auto* box = element.Get<Box>())
            (vertical ? box->position.y : box->position.x) = vertical ? -way * pitch : way * pitch;
        element.SetLocalScale(Vector3(Lerp(1.0f, sideScale, side)));
        if (auto* group = element.Get<Group>())
        {
            // With a reach of 2, an element is fully seen at distance 2, half at 2.5 and gone at
            // 3.
            const float seen = Clamp01(static_cast<float>(reach) + 1 - std::abs(way));
            group->opacity = Lerp(1.0f, sideOpacity, side) * seen;
            group->blocksPointer = seen > 0.5f;
        }
    }
}

void Carousel::OnDragBegin(const Pointer& pointer)
{
    if (finger) return;
    finger = pointer.finger;
    dragged = shown;
    speed = 0;
}

void Carousel::OnDrag(const Pointer& pointer)
{
    if (finger != pointer.finger) return;
    const Box& box = *Get<Box>();
    const Vector2 way = box.FromScreen(pointer.position) - box.FromScreen(pointer.pressPosition);
    const float before = shown, last = static_cast<float>(Count() - 1);
    shown = dragged + (vertical ? way.y : box.TurnsContent() ? way.x : -way.x) / pitch;
    // 0.4 past an end still rounds back to the element there.
    if (!endless) shown = Clamp(shown, -0.4f, last + 0.4f);
    if (const float delta = time::RealDelta(); delta > 0) speed = Lerp(speed, (shown - before) / delta, 0.5f);
}

void Carousel::OnDragEnd(const Pointer& pointer)
{
    if (finger != pointer.finger) return;
    finger.reset();
    constexpr float Ahead = 0.15f; // seconds that a flick goes on
    // A flick adds one element at most: let go at 1.3 with speed 4, 1.3 + 0.6 rounds to 2; at rest
    // it falls back to 1.
    const int nearest = static_cast<int>(std::round(shown + Clamp(speed * Ahead, -1.0f, 1.0f))), count = Count();
    if (count) Select(endless ? (nearest % count + count) % count : std::clamp(nearest, 0, count - 1));
}

}

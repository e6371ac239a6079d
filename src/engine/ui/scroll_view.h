// A scroll view onto content that is larger than itself. A drag moves it, a flick lets it scroll on by inertia, and it
// springs back at its ends. Put a Mask beside it so that nothing sticks out.
#pragma once

#include "engine/core/event.h"
#include "engine/input/pointer.h"
#include "engine/ui/box.h"

namespace engine
{

class Scrollbar;

class ScrollView : public Component
{
    COMPONENT(ScrollView)

public:
    enum class Ends { Elastic, Hard, Open }; // Open: it can be moved as far as one likes

    Ref<Box> content; // its position may be set at any time
    bool horizontal = true, vertical = true;
    Ends ends = Ends::Elastic;
    bool inertia = true;
    float slowing = 0.135f;  // the share of its speed that is left after a second of gliding
    float elasticity = 0.1f; // seconds for the way back
    float wheelStep = 100;   // units for one notch of the mouse wheel
    Ref<Scrollbar> horizontalBar, verticalBar;
    Event<Vector2> changed; // the normalised position

    // 0, 0 shows the lower left end of the content, 1, 1 the upper right one.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    // Brings an element of the content into the middle, as far as the ends allow.
    void CenterOn(const Box& element);
    void CenterOn(Box* element) // for scenes
    {
        if (element) CenterOn(*element);
    }
    void Roll(Vector2 notches);                   // of the mouse wheel
    Vector2 Velocity() const { return velocity; } // units a second
    void Stop() { velocity = {0, 0}; }
    bool IsDragged() const { return finger.has_value(); }

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void OnDragBegin(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnDragEnd(const Pointer& pointer) override;

    // The content and the window that it moves in, along one axis, in the window's space.
    struct Span
    {
        float begin, end, windowBegin, windowEnd;
        float Hidden() const { return (end - begin) - (windowEnd - windowBegin); }
        // How far the content would have to go back into the window after a move.
        float Overshoot(float move) const;
    };
    Span SpanOf(int axis) const;
    Box* Window() const;
    Vector2 Place() const;
    void Move(int axis, float way);
    bool Moves(int axis) const { return axis ? vertical : horizontal; }
    void Glide(int axis, float delta);
    void ShowBars();

    std::optional<int> finger; // the one that drags it; others on it change nothing
    Vector2 velocity{0}, dragStart{0}, contentStart{0}, lastPosition{0}, reported{-1};
};

}

// The layout rectangle of an interface element: anchors, pivot, position and size in its parent. Units are those of the
// canvas: 1920 x 1080 fit on any screen; y grows upwards.
//
//     { "type": "Box", "anchors": "BottomRight", "position": [-40, 40], "size": [200, 120] }   // 40 from both edges
//     { "type": "Box", "anchors": "StretchTop", "size": [-80, 100] }       // 80 narrower than the parent, 100 high
//
// The object's rotation and scale turn and stretch the element about its pivot. The engine keeps the object's
// local position in step: moving the object moves the box, and Object::Position is the pivot's place on the
// screen in pixels.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/math.h"

#include <optional>
#include <string_view>

namespace engine
{

// Two corners in the parent, as shares of its size. An element keeps its own size where they fall together,
// and stretches with the parent where they lie apart.
//
// By name: Center, TopLeft, Top, TopRight, Left, Right, BottomLeft, Bottom, BottomRight; Stretch, StretchTop,
// StretchMiddle, StretchBottom, StretchLeft, StretchCenter, StretchRight. Or [minX, minY, maxX, maxY].
struct Anchors
{
    Vector2 min{0.5f}, max{0.5f};

    bool operator==(const Anchors&) const = default;
    static std::optional<Anchors> Named(std::string_view name);
};

class Box : public Component
{
    COMPONENT(Box)

public:
    Anchors anchors;
    std::optional<Vector2> pivot; // 0, 0 is the lower left corner; none: as the anchors, so that BottomRight
                                  // hangs by its lower right corner
    Vector2 position{0};          // of the pivot, from the anchors
    Vector2 size{0};              // where the anchors lie apart: what is added to their distance

    // Where one reads from the right, left and right change places for all that lies in a box, also deep below: what is said
    // about them stays as it is, and counts from the other side. Screens turn by themselves with the language, so false keeps
    // a part as it is, such as a steering wheel. None: as the box itself lies.
    std::optional<bool> fromRight;
    bool IsTurned() const { return isTurned; }
    bool TurnsContent() const { return fromRight.value_or(isTurned); }

    Vector2 Pivot() const;
    // Moves it on the screen, whichever side it is read from.
    void MoveBy(Vector2 way);
    // As the box stands now. Layouts act at the end of a frame; ui::UpdateLayout makes them act at once.
    Vector2 Size() const { return Area().Size(); }
    Rect Area() const; // in its own space, where 0, 0 is the pivot
    // Whatever the anchors are.
    void Resize(Vector2 wanted);

    // Between its own space and pixels of the screen. For an element in the world: as the main camera sees
    // it.
    Vector2 ToScreen(Vector2 point) const;
    Vector2 FromScreen(Vector2 pixel) const;

    // Takes its place in a parent with this area, and answers its own. The engine does so in every frame.
    virtual Rect PlaceIn(const Rect& parent);
    void SetTurned(bool turned) { isTurned = turned; }
    virtual bool StartsTurned() const { return false; } // of one that lies in no other

    // How far a pixel is along the width and the height, 0..1, counted from where the content begins.
    Vector2 ShareAt(Vector2 pixel) const;

private:
    void OnEnable() override { Area(); }

    bool isTurned = false;
    Vector2 placedAt{std::numeric_limits<float>::max()}; // the object's local position as the box has set it
};

template <>
struct FieldTraits<Anchors> : detail::PlainCopy<Anchors>
{
    static void Read(FieldReader& reader, Anchors& value);
};

}

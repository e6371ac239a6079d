// Horizontal, vertical and grid layouts for the children of an object. Children that are switched off
// take no room. LayoutElement says what a child wants; texts, images and inner layouts know it
// themselves.
//
// Layouts act at the end of every frame, before drawing.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/ui/box.h"

#include <vector>

namespace engine
{

class Layout : public Component
{
    COMPONENT(Layout)

public:
    enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

    Vector4 padding{0}; // left, bottom, right, top
    Align align = Align::TopLeft;

    // What it needs along an axis, with its padding: 0 is the width, 1 the height.
    virtual float Needed(int axis) = 0;
    virtual void Arrange(int axis) = 0;

    // What an element wants to measure: what its LayoutElement says, else what it shows or holds, else what
    // its box says.
    static float Wanted(const Box& element, int axis);

protected:
    std::vector<Box*> Children() const;
    float PaddingOf(int axis) const { return padding[axis] + padding[axis + 2]; }
    // Where content of this length begins, from the left or from the top.
    float StartOf(int axis, float length) const;
    static void Put(Box& child, int axis, float start, float length);
};

// HorizontalLayout and VerticalLayout.
class LineLayout : public Layout
{
    COMPONENT(LineLayout)

public:
    float spacing = 0;
    bool reversed = false;
    bool setsWidth = false,
         setsHeight = false;                      // children get the size they want, in place of their boxes' own
    bool fillsWidth = false, fillsHeight = false; // and share what is left over

    float Needed(int axis) override;
    void Arrange(int axis) override;

protected:
    explicit LineLayout(int along) : along(along) {}

private:
    bool Sets(int axis) const { return axis ? setsHeight : setsWidth; }
    bool Fills(int axis) const { return axis ? fillsHeight : fillsWidth; }
    float LengthOf(const Box& child, int axis) const;

    const int along;
};

class HorizontalLayout final : public LineLayout
{
    COMPONENT(HorizontalLayout)

public:
    HorizontalLayout() : LineLayout(0) {}
};

class VerticalLayout final : public LineLayout
{
    COMPONENT(VerticalLayout)

public:
    VerticalLayout() : LineLayout(1) {}
};

class GridLayout final : public Layout
{
    COMPONENT(GridLayout)

public:
    Vector2 cellSize{100};
    Vector2 spacing{0};
    int columns = 0;        // 0: as many as fit
    bool byColumns = false; // fills them one by one, with as many rows as fit

    float Needed(int axis) override;
    void Arrange(int axis) override;

private:
    int Across() const;
    bool IsAlong(int axis) const { return (axis == 1) != byColumns; }
};

}

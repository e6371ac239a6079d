// The base of what can be seen of an element: an image or a text, drawn where the object's Box stands. What comes later
// in the tree lies on top.
#pragma once

#include "engine/core/component.h"
#include "engine/core/fingerprint.h"
#include "engine/core/math.h"

#include <span>

namespace engine
{

class Painter;

class Graphic : public Component
{
    COMPONENT(Graphic)

public:
    Color color;
    bool catchesPointer = true; // fingers stop here instead of reaching what lies behind; texts start with off

    // For scene data and animations.
    void SetOpacity(float opacity) { color.a = opacity; }

    virtual void Draw(Painter& painter, const Rect& area) = 0;
    // Adds all that Draw depends on, and answers whether that is possible. As long as nothing of a canvas changes,
    // nothing of it is drawn anew.
    virtual bool Describe(Fingerprint&) const { return false; }
    // The size that it would like to have, for layouts; height for a given width. Below 0: no opinion.
    virtual float PreferredWidth() { return -1; }
    virtual float PreferredHeight(float) { return -1; }

protected:
    bool IsTurned() const; // it lies where one reads from the right
};

// A corner of the triangles that a graphic is made of.
struct DrawPoint
{
    Vector2 position; // in the element's own space
    Color color;
    Vector2 uv{0};
};

// Changes what the graphics of its object are about to draw, such as giving a text a gradient.
class DrawEffect : public Component
{
    COMPONENT(DrawEffect)

public:
    virtual void Change(std::span<DrawPoint> points) = 0;
    virtual bool Describe(Fingerprint&) const { return false; } // as a graphic does
};

}

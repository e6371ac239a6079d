// Vector shapes: rounded rectangles, filled, stroked or as a drop shadow.
#pragma once

#include "engine/ui/painter.h"

namespace engine::shape
{

// Upper and lower colour of a gradient over the shape's height.
struct Paint
{
    Color upper, lower;
    Texture* texture = nullptr;
    Rect uv;
};

void Fill(Painter& painter, const Rect& area, float radius, const Paint& paint);
void Stroke(Painter& painter, const Rect& area, float radius, float width, Color color);
void SoftShadow(Painter& painter, const Rect& area, float radius, float blur, Color color);

}

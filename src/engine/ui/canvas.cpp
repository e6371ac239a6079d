#include "engine/ui/canvas.h"

#include "engine/app/screen.h"

namespace engine
{

SCENE_FIELDS(Canvas, where, order)

Canvas* Canvas::Of(const Object& element)
{
    Canvas* found = nullptr;
    for (const Object* object = &element; object; object = object->Parent())
        if (Canvas* canvas = object->Get<Canvas>()) found = canvas; // the outermost; those within are plain boxes
    return found;
}

float Canvas::ScaleFactor() const
{
    if (where == Where::World) return 1;
    return std::min(screen::Width() / Reference.x, screen::Height() / Reference.y);
}

Rect Canvas::PlaceIn(const Rect& parent)
{
    if (Of(Owner()) != this) return Box::PlaceIn(parent);
    if (where == Where::World)
    {
        const Vector2 low = -Pivot() * size;
        return {low.x, low.y, size.x, size.y};
    }
    const Vector2 pixels(screen::Width(), screen::Height());
    const float scale = ScaleFactor();
    Object& object = Owner();
    const Vector3 above = object.Parent() ? object.Parent()->Scale() : Vector3(1);
    if (object.Position() != Vector3(pixels / 2.0f, 0)) object.SetPlace({pixels / 2.0f, 0}, {1, 0, 0, 0});
    if (object.LocalScale() != scale / above) object.SetLocalScale(scale / above);
    const Vector2 room = pixels / scale;
    return {-room.x / 2, -room.y / 2, room.x, room.y};
}

Vector2 Canvas::ToScreen(const Object& element, Vector2 point) { return element.ToWorld({point, 0}); }

Vector2 Canvas::FromScreen(const Object& element, Vector2 pixel) { return element.ToLocal({pixel, 0}); }

}

#include "engine/ui/canvas.h"

#include "engine/app/screen.h"
#include "engine/render/camera.h"
#include "engine/render/running.h"

namespace engine
{

SCENE_FIELDS(Canvas, where, upright, order)

namespace
{
constexpr float Unseen = std::numeric_limits<float>::infinity();
}

void Canvas::OnEnable()
{
    Running<Canvas>::Add(*this);
    Area();
}

void Canvas::OnDisable() { Running<Canvas>::Remove(*this); }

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
    const Vector2 least = screen::IsUpright() ? upright : Reference;
    return std::min(screen::Width() / least.x, screen::Height() / least.y);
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

Vector2 Canvas::ToScreen(const Object& element, Vector2 point) const
{
    const Vector3 place = element.ToWorld({point, 0});
    if (where == Where::Screen) return Vector2(place);
    const Camera* camera = Camera::Main();
    const Vector3 seen = camera ? camera->WorldToScreen(place) : Vector3(0);
    return seen.z > 0 ? Vector2(seen) : Vector2(Unseen);
}

Vector2 Canvas::FromScreen(const Object& element, Vector2 pixel) const
{
    if (where == Where::Screen) return Vector2(element.ToLocal({pixel, 0}));
    const Camera* camera = Camera::Main();
    if (!camera) return Vector2(Unseen);
    const Ray ray = camera->ScreenRay(pixel);
    const float approach = glm::dot(ray.direction, element.Forward());
    const float way = glm::dot(element.Position() - ray.origin, element.Forward()) / approach;
    return approach != 0 && way > 0 ? Vector2(element.ToLocal(ray.origin + ray.direction * way)) : Vector2(Unseen);
}

}

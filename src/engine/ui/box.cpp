#include "engine/ui/box.h"

#include "engine/ui/canvas.h"

#include <nlohmann/json.hpp>

namespace engine
{

SCENE_FIELDS(Box, anchors, pivot, position, size, fromRight)

std::optional<Anchors> Anchors::Named(std::string_view name)
{
    struct Names
    {
        std::string_view name;
        float minX, minY, maxX, maxY;
    };
    static constexpr Names All[] = {
        {"Center", 0.5f, 0.5f, 0.5f, 0.5f},  {"TopLeft", 0, 1, 0, 1},
        {"Top", 0.5f, 1, 0.5f, 1},           {"TopRight", 1, 1, 1, 1},
        {"Left", 0, 0.5f, 0, 0.5f},          {"Right", 1, 0.5f, 1, 0.5f},
        {"BottomLeft", 0, 0, 0, 0},          {"Bottom", 0.5f, 0, 0.5f, 0},
        {"BottomRight", 1, 0, 1, 0},         {"Stretch", 0, 0, 1, 1},
        {"StretchTop", 0, 1, 1, 1},          {"StretchMiddle", 0, 0.5f, 1, 0.5f},
        {"StretchBottom", 0, 0, 1, 0},       {"StretchLeft", 0, 0, 0, 1},
        {"StretchCenter", 0.5f, 0, 0.5f, 1}, {"StretchRight", 1, 0, 1, 1},
    };
    for (const Names& each : All)
        if (each.name == name) return Anchors{{each.minX, each.minY}, {each.maxX, each.maxY}};
    return std::nullopt;
}

void FieldTraits<Anchors>::Read(FieldReader& reader, Anchors& value)
{
    Vector4 numbers;
    if (!reader.Value().is_string())
    {
        if (detail::ReadNumbers(reader, &numbers[0], 4)) value = {{numbers.x, numbers.y}, {numbers.z, numbers.w}};
    }
    else if (auto named = Anchors::Named(reader.Value().get_ref<const std::string&>()))
        value = *named;
    else
        reader.Problem("expected a name such as \"TopLeft\" or \"StretchTop\"");
}

Vector2 Box::Pivot() const { return pivot.value_or((anchors.min + anchors.max) / 2.0f); }

// Asked for at any time, so the boxes above are placed first.
Rect Box::Area() const
{
    const Object* above = Owner().Parent();
    const Box* parent = above ? above->GetInParents<Box>() : nullptr;
    const Rect room = parent ? parent->Area() : Rect();
    auto* self = const_cast<Box*>(this);
    self->isTurned = parent ? parent->TurnsContent() : StartsTurned();
    return self->PlaceIn(room);
}

Rect Box::PlaceIn(const Rect& parent)
{
    Vector2 share = Pivot(), apart = anchors.max - anchors.min, at = anchors.min + apart * share;
    if (isTurned)
    {
        share.x = 1 - share.x;
        at.x = 1 - at.x;
    }
    const Vector2 wanted = apart * parent.Size() + size, side(isTurned ? -1 : 1, 1);
    const Vector2 anchor = Vector2(parent.x, parent.y) + parent.Size() * at;
    const Vector3 local = Owner().LocalPosition();
    const bool movedByOthers = placedAt.x != std::numeric_limits<float>::max() && Vector2(local) != placedAt;
    if (movedByOthers) position = (Vector2(local) - anchor) * side;
    placedAt = anchor + position * side;
    if (Vector2(local) != placedAt) Owner().SetLocalPosition({placedAt, local.z});
    return {-share.x * wanted.x, -share.y * wanted.y, wanted.x, wanted.y};
}

void Box::MoveBy(Vector2 way) { position += Vector2(isTurned ? -way.x : way.x, way.y); }

Vector2 Box::ShareAt(Vector2 pixel) const
{
    const Rect area = Area();
    const Vector2 share = (FromScreen(pixel) - Vector2(area.x, area.y)) / area.Size();
    return {TurnsContent() ? 1 - share.x : share.x, share.y};
}

void Box::Resize(Vector2 wanted)
{
    const Object* above = Owner().Parent();
    const Box* parent = above ? above->GetInParents<Box>() : nullptr;
    size = wanted - (anchors.max - anchors.min) * (parent ? parent->Size() : Vector2(0));
}

Vector2 Box::ToScreen(Vector2 point) const
{
    Area();
    const Canvas* canvas = Canvas::Of(Owner());
    return canvas ? canvas->ToScreen(Owner(), point) : Vector2(Owner().ToWorld({point, 0}));
}

Vector2 Box::FromScreen(Vector2 pixel) const
{
    Area();
    const Canvas* canvas = Canvas::Of(Owner());
    return canvas ? canvas->FromScreen(Owner(), pixel) : Vector2(Owner().ToLocal({pixel, 0}));
}

}

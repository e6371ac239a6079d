/*
 * Puts a picture into the 3D world as a flat rectangle. Once a frame it takes the picture's place
 * in the world's atlas and submits four corners in the object's own space, together with the
 * object's matrix.
 */
#include "engine/ui/sprite_renderer.h"

#include "engine/render/renderer.h"

namespace engine
{

SCENE_FIELDS(SpriteRenderer, sprite, color, order)
SCENE_OPERATIONS(SpriteRenderer, SetSprite)

Bounds SpriteRenderer::WorldBounds() const
{
    const Vector2 half = sprite ? sprite->Size() / PixelsPerMetre / 2.0f : Vector2(0);
    const Matrix4& place = Owner().WorldMatrix();
    const Vector3 right = Vector3(place[0]) * half.x, up = Vector3(place[1]) * half.y;
    // The half extents are the absolute sums of both turned half axes, so the box still holds the
    // picture when its object is turned.
    return {Vector3(place[3]), glm::abs(right) + glm::abs(up)};
}

void SpriteRenderer::OnLateFrame()
{
    if (!sprite || color.a <= 0) return;
    const auto [page, uv] = sprite->At(1, TextureAtlas::OfWorld());
    const Vector2 half = sprite->Size() / PixelsPerMetre / 2.0f;
    DrawList list;
    // Corners run from 0 to 1 with y upwards, while v runs downwards, hence 1 - corner.y.
    for (const Vector2& corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)})
        list.vertices.push_back({(corner * 2.0f - 1.0f) * half,
                                 {uv.x + corner.x * uv.width, uv.y + (1 - corner.y) * uv.height},
                                 PackColor(color)});
    list.indices = {0, 1, 2, 2, 1, 3};
    list.commands.push_back({.texture = page, .clip = {0, 0, -1, 0}, .indexCount = 6});
    render::SubmitToWorld(list, Owner().WorldMatrix(), Owner().layer, order);
}

}

// A picture in the 3D world. Its middle is its object's place, and it is seen looking along the object's forward axis, as a
// WorldText is read.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/ui/sprite.h"

namespace engine
{

class SpriteRenderer : public Component
{
    COMPONENT(SpriteRenderer)

public:
    static constexpr float PixelsPerMetre = 100; // of the picture, where its object has the scale 1

    Ref<Sprite> sprite;
    Color color;
    int order = 0; // as that of MeshRenderer

    void SetSprite(Ref<Sprite> value) { sprite = value; }
    Bounds WorldBounds() const;

private:
    void OnLateFrame() override;
};

}

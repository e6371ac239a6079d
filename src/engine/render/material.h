// How a surface looks. Shared by all that show it; MeshRenderer::OwnMaterial makes a copy for one.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/math.h"
#include "engine/render/texture.h"

#include <string>

namespace engine
{

class Material : public DataAsset
{
    SCENE_CLASS(Material)

public:
    enum class Blend {
        Opaque,
        Cutout,
        Transparent,
        Faded, // something solid that is see-through for a while: it still hides its own insides, and throws its shadow
    };

    std::string name;
    Color color;
    Ref<Texture> texture;
    Vector2 textureOffset, textureScale{1}; // shifts and repeats the picture
    float roughness = 0.8f, metal = 0;
    Color glow{0, 0, 0, 1};        // light of its own; may be brighter than 1
    bool glowsAtNightOnly = false; // windows, lamps; materials that a model calls "Night..."
    bool glowsThrough = false;     // from a room behind it, so that its own colour hardly counts
    bool isOfHouse = false;        // whose rooms are dark late at night, but for a few
    Blend blend = Blend::Opaque;
    bool doubleSided = false;

    // Lives for as long as a Ref points to it.
    Ref<Material> Copy() const;
};

}

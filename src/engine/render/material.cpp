#include "engine/render/material.h"

#include "engine/core/field_types.h"

namespace engine
{

SCENE_FIELDS(Material, name, color, texture, textureOffset, textureScale, roughness, metal, glow, glowsAtNightOnly,
             glowsThrough, isOfHouse, blend, doubleSided)

Ref<Material> Material::Copy() const
{
    static std::vector<std::unique_ptr<Material>> copies;
    static size_t sweepAt = 64;
    if (copies.size() >= sweepAt)
    {
        std::erase_if(copies, [](auto& copy) { return !copy->IsReferenced(); });
        sweepAt = copies.size() * 2 + 64;
    }
    auto copy = std::make_unique<Material>();
    FieldCopier().CopyObject(*this, *copy);
    return copies.emplace_back(std::move(copy)).get();
}

}

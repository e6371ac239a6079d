/*
 * Picks a colour, or a picture where no colours are listed, and then a hue, at random when the
 * component starts. Each pick goes through a setter that hands the same value to every listed
 * place, so the parts of one car match. The first change of a place fetches the renderer's own
 * material, and later ones write to that. Paint and hue are remembered apart, because the material
 * holds only their product.
 */
#include "older/traffic/ai_customize_switch.h"

#include "engine/core/field_types.h"
#include "engine/core/random.h"

using namespace engine;

SCENE_FIELDS(TextureSettings, texture, offset)
SCENE_FIELDS(MaterialSwitch, meshRenderer, materialIndex)
SCENE_FIELDS(AiCustomizeSwitch, materialSwitches, colorOptions, colorsHue, textureOptions)
SCENE_OPERATIONS(AiCustomizeSwitch, SetRandomColor, SetRandomTexture, SetRandomHue)

Material* MaterialSwitch::Own()
{
    if (!meshRenderer || (!propertyBlock && !meshRenderer->SharedMaterial(materialIndex))) return nullptr;
    if (!propertyBlock)
    {
        // The colour is read once, before the first write, so a hue that comes before any paint
        // tints what the material showed until then. Read again later, it would already contain a
        // hue.
        propertyBlock = &meshRenderer->OwnMaterial(materialIndex);
        paint = propertyBlock->color;
    }
    return propertyBlock;
}

void MaterialSwitch::ChangeColor(Color color)
{
    // Red paint (1, 0, 0) under a hue of (0.5, 0.5, 0.5) shows as (0.5, 0, 0), and a later hue of
    // (1, 1, 1) brings the full red back.
    if (Material* own = Own()) own->color = (paint = color) * hue;
}

void MaterialSwitch::ChangeHue(Color color)
{
    if (Material* own = Own()) own->color = paint * (hue = color);
}

void MaterialSwitch::ChangeTexture(const TextureSettings& settings)
{
    Material* own = Own();
    if (!own) return;
    own->texture = settings.texture;
    own->textureScale = Vector2(1);
    own->textureOffset = settings.offset;
}

void AiCustomizeSwitch::OnStart()
{
    if (colorOptions.empty())
        SetRandomTexture();
    else
        SetRandomColor();
    SetRandomHue();
}

void AiCustomizeSwitch::SetRandomColor()
{
    if (!colorOptions.empty()) SetColor(engine::random::Pick(colorOptions));
}

void AiCustomizeSwitch::SetRandomTexture()
{
    if (!textureOptions.empty()) SetTexture(engine::random::Pick(textureOptions));
}

void AiCustomizeSwitch::SetRandomHue()
{
    if (!colorsHue.empty()) SetHUE(engine::random::Pick(colorsHue));
}

void AiCustomizeSwitch::SetColor(Color color)
{
    for (MaterialSwitch& each : materialSwitches) each.ChangeColor(color);
}

void AiCustomizeSwitch::SetTexture(const TextureSettings& settings)
{
    for (MaterialSwitch& each : materialSwitches) each.ChangeTexture(settings);
}

void AiCustomizeSwitch::SetHUE(Color color)
{
    for (MaterialSwitch& each : materialSwitches) each.ChangeHue(color);
}

#include "vehicle/cameras/auto_transparent.h"

#include "engine/core/time.h"

SCENE_FIELDS(FadeSettings, TransparentMaterial, FadeOutTimeout, FadeInTimeout, TargetTransparency, MaxTransparency)
SCENE_FIELDS(AutoTransparent, settings)

void requestFade(MeshRenderer& renderer, const FadeSettings& settings)
{
    auto* fade = renderer.Get<AutoTransparent>();
    if (!fade)
    {
        fade = &renderer.Owner().Add<AutoTransparent>();
        fade->settings = settings;
    }
    fade->settings.TargetTransparency = settings.TargetTransparency;
    fade->BeTransparent();
}

void AutoTransparent::CoreInitSetup() { UM_SETTINGS_UPDATE = {201, true, true}; }

void AutoTransparent::CoreStart()
{
    transparency = settings.MaxTransparency;
    renderer = Get<MeshRenderer>();
    oldMaterials = renderer->materials;
    const Color tint = settings.TransparentMaterial ? settings.TransparentMaterial->color : Color(1);
    for (int i = 0; i < renderer->MaterialCount(); ++i)
    {
        const Material& old = *renderer->SharedMaterial(i);
        tinted.push_back(old.Copy());
        tinted[i]->blend = Material::Blend::Faded;
        tinted[i]->color = old.color * tint;
        oldOpacity.push_back(old.color.a);
        oldGlow.push_back(old.glow);
    }
    renderer->materials = tinted;
}

// The share of the whole fade that is done in this frame.
float AutoTransparent::Step(float seconds) const
{
    const float whole = settings.MaxTransparency - settings.TargetTransparency;
    return seconds > 0 ? whole * time::Delta() / seconds : whole;
}

void AutoTransparent::CoreUpdate()
{
    if (!std::exchange(shouldBeTransparent, false))
    {
        if (transparency >= settings.MaxTransparency) Destroy(this);
        transparency += Step(settings.FadeInTimeout);
    }
    else
        transparency = MoveToward(transparency, settings.TargetTransparency, Step(settings.FadeOutTimeout));
    const float left = Clamp01(transparency);
    for (size_t i = 0; i < tinted.size(); ++i)
    {
        tinted[i]->color.a = oldOpacity[i] * left;
        tinted[i]->glow = oldGlow[i] * Color{left, left, left}; // lit windows would hang in the air at night
    }
}

void AutoTransparent::CoreOnDestroy()
{
    if (renderer) renderer->materials = oldMaterials;
}

// Turns something see-through that hides the player's car from the camera, for as long as it is in the way. Call
// this in every frame:
//
//     requestFade(*renderer, settings);
#pragma once

#include "core/update/core_mono_beh.h"
#include "engine/render/mesh_renderer.h"

struct FadeSettings
{
    Ref<Material> TransparentMaterial; // its colour tints what it shows through
    float FadeOutTimeout = 0.2f;       // seconds until it is see-through
    float FadeInTimeout = 0.6f;        // and until it is solid again
    float TargetTransparency = 0.3f;   // the opacity that is left
    float MaxTransparency = 1;         // and that of a solid one
};

// Something that fades already keeps the settings that it began with, but for the opacity that is left.
void requestFade(MeshRenderer& renderer, const FadeSettings& settings);

class AutoTransparent : public CoreMonoBeh
{
    COMPONENT(AutoTransparent)

public:
    FadeSettings settings;

    void BeTransparent() { shouldBeTransparent = true; } // in this frame

private:
    void CoreInitSetup() override;
    void CoreStart() override;
    void CoreUpdate() override;
    void CoreOnDestroy() override;

    float Step(float seconds) const;

    Ref<MeshRenderer> renderer;
    std::vector<Ref<Material>> oldMaterials, tinted;
    std::vector<float> oldOpacity;
    std::vector<Color> oldGlow;
    float transparency = 1; // the opacity at the moment
    bool shouldBeTransparent = true;
};

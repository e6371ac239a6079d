// Another colour, picture or hue for each copy of a car. Materials that others share stay as they are.
#pragma once

#include "engine/render/mesh_renderer.h"

struct TextureSettings
{
    engine::Ref<engine::Texture> texture;
    engine::Vector2 offset{0};
};

// A place on a renderer that is tinted.
struct MaterialSwitch
{
    engine::Ref<engine::MeshRenderer> meshRenderer;
    int materialIndex = 0;
    engine::Ref<engine::Material> propertyBlock; // the renderer's own copy, once it was changed

    void ChangeColor(engine::Color color);
    void ChangeHue(engine::Color color); // tints what the colour and the picture show
    void ChangeTexture(const TextureSettings& settings);

private:
    engine::Material* Own();
    engine::Color paint, hue;
};

class AiCustomizeSwitch : public engine::Component
{
    COMPONENT(AiCustomizeSwitch)

public:
    std::vector<MaterialSwitch> materialSwitches;
    std::vector<engine::Color> colorOptions, colorsHue;
    std::vector<TextureSettings> textureOptions;

    void SetRandomColor();
    void SetRandomTexture();
    void SetRandomHue();
    void SetColor(engine::Color color);
    void SetTexture(const TextureSettings& settings);
    void SetHUE(engine::Color color);

private:
    void OnStart() override;
};

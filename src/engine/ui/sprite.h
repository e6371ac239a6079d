// A picture of the interface: an SVG drawing, which is sharp at every size, or a PNG or JPG.
//
//     { "type": "Image", "sprite": "UI/Icons/Coin" }                     // UI/Icons/Coin.svg
//
// Icons are drawn white and take their colour from the image that shows them.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/math.h"
#include "engine/render/texture.h"

#include <memory>
#include <string>

namespace engine
{

class Sprite final : public Asset
{
    SCENE_CLASS(Sprite)

public:
    // Of a picture that was made or downloaded while the game runs. It keeps the texture alive where it is
    // given away.
    static std::unique_ptr<Sprite> Of(Texture& texture);
    static std::unique_ptr<Sprite> Of(std::unique_ptr<Texture> texture);

    Vector2 Size() const { return size; }
    // None for an SVG drawing.
    Texture* Picture() const { return texture; }
    // The pixels of an SVG drawing at this size; red, green, blue and opacity.
    std::vector<uint8_t> Rasterize(int width, int height) const;

    static constexpr std::string_view Endings[] = {".svg", ".png", ".jpg"};
    static std::unique_ptr<Sprite> Read(const std::filesystem::path& file);

private:
    Vector2 size{0};
    std::string drawing;
    Ref<Texture> texture;
    std::unique_ptr<Texture> owned;
};

}

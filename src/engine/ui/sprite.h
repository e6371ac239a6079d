// A sprite, a picture of the interface: an SVG drawing, which is sharp at every size, or a PNG or JPG.
//
//     { "type": "Image", "sprite": "UI/Icons/Coin" }                     // UI/Icons/Coin.svg
//
// Icons are drawn white and take their colour from the image that shows them.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/math.h"
#include "engine/render/texture.h"
#include "engine/ui/texture_atlas.h"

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
    // The picture with so many pixels for one of its own, drawn when it is first needed.
    TextureAtlas::Region At(float scale, TextureAtlas& atlas);

    static constexpr std::string_view Endings[] = {".svg", ".png", ".jpg"};
    static std::unique_ptr<Sprite> Read(const std::filesystem::path& file);

private:
    struct Drawn
    {
        int height;
        unsigned generation;
        TextureAtlas* atlas;
        TextureAtlas::Region place;
    };

    Vector2 size{0};
    Ref<Texture> texture; // none for an SVG drawing
    std::unique_ptr<Texture> owned;
    std::string drawing;
    std::vector<Drawn> drawn;
};

}

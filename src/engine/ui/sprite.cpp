/*
 * Supplies pictures from a texture or from an SVG drawing. A texture is handed out whole at any
 * scale, while a drawing is kept as text and drawn at the height asked for. At puts each such
 * bitmap into an atlas and remembers its place, so that the same height is drawn only once for
 * each atlas generation. Before that, Read doubles the gradient stops and draws once to learn the
 * natural size.
 */
#include "engine/ui/sprite.h"

#include <SDL_image.h>
#include <fstream>

namespace engine
{

SCENE_FIELDS(Sprite)

namespace
{
// SDL_image reads beyond its memory where a gradient has a single stop. So every stop stands twice, which looks the same. Tags
// are found as SDL_image finds them, however damaged the file is.
std::string WithStopsTwice(const std::string& drawing)
{
    constexpr std::string_view Blank = " \t\n\v\f\r";
    std::string result;
    size_t done = 0;
    for (size_t open, close; (open = drawing.find('<', done)) != std::string::npos &&
                             (close = drawing.find('>', open)) != std::string::npos;)
    {
        const std::string_view tag = std::string_view(drawing).substr(open, close + 1 - open);
        // Copies the text before the tag and the tag itself, so nothing but doubled stops is ever
        // added.
        result.append(drawing, done, close + 1 - done);
        done = close + 1;
        // Blanks after the bracket are skipped. The minimum covers a tag without any other
        // character, where the search finds nothing.
        const std::string_view name = tag.substr(std::min(tag.find_first_not_of(Blank, 1), tag.size()));
        // The name must end in a blank right after its four letters: a closing tag or a longer
        // name isn't doubled.
        if (name.starts_with("stop") && name.find_first_of(Blank) == 4) result += tag;
    }
    return result.append(drawing, done);
}

// At a height in pixels, or in its own size.
Bitmap Draw(const std::string& drawing, int height)
{
    if (drawing.empty()) throw std::runtime_error("the drawing is empty");
    SDL_RWops* stream = SDL_RWFromConstMem(drawing.data(), static_cast<int>(drawing.size()));
    // A width of 0 lets it follow from the height; with both 0 the drawing has its own size.
    SDL_Surface* drawn = IMG_LoadSizedSVG_RW(stream, 0, height);
    SDL_RWclose(stream);
    SDL_Surface* plain = drawn ? SDL_ConvertSurfaceFormat(drawn, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(drawn);
    // Stream and first surface are already released here, so throwing leaks neither.
    if (!plain) throw std::runtime_error(SDL_GetError());
    Bitmap bitmap{plain->w, plain->h, {}};
    for (int y = 0; y < plain->h; ++y)
    {
        // Rows may be padded at their end, so each is found by the pitch and copied without the
        // padding.
        auto* row = static_cast<const uint8_t*>(plain->pixels) + static_cast<size_t>(y) * plain->pitch;
        bitmap.pixels.insert(bitmap.pixels.end(), row, row + static_cast<size_t>(plain->w) * 4);
    }
    SDL_FreeSurface(plain);
    return bitmap;
}

// Gives clear pixels the colour of their neighbours: blending at the edge would darken it otherwise.
void SpreadColors(Bitmap& bitmap)
{
    // Reads from a copy, or colours just filled in would spread on across the row.
    const std::vector<uint8_t> original = bitmap.pixels;
    auto offset = [&](int x, int y) { return (static_cast<size_t>(y) * bitmap.width + x) * 4; };
    // By column, one further left: whether the row or its neighbours are seen there.
    std::vector<uint8_t> seen(bitmap.width + 2);
    for (int y = 0; y < bitmap.height; ++y)
    {
        const int above = std::max(y - 1, 0), below = std::min(y + 1, bitmap.height - 1);
        for (int x = 0; x < bitmap.width; ++x)
            seen[x + 1] = original[offset(x, above) + 3] | original[offset(x, y) + 3] | original[offset(x, below) + 3];
        for (int x = 0; x < bitmap.width; ++x)
        {
            // Skips visible pixels, and clear ones with nothing visible around them. The two spare
            // columns save checks at the left and right edge.
            if (original[offset(x, y) + 3] || !(seen[x] | seen[x + 1] | seen[x + 2])) continue;
            for (int ny = above; ny <= below; ++ny)
                for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, bitmap.width - 1); ++nx)
                    if (original[offset(nx, ny) + 3])
                        std::copy_n(original.begin() + offset(nx, ny), 3, bitmap.pixels.begin() + offset(x, y));
        }
    }
}
}

std::unique_ptr<Sprite> Sprite::Of(Texture& texture)
{
    auto sprite = std::make_unique<Sprite>();
    sprite->texture = texture;
    sprite->size = {texture.width, texture.height};
    return sprite;
}

std::unique_ptr<Sprite> Sprite::Of(std::unique_ptr<Texture> texture)
{
    // The reference stays good after the move below, which passes on ownership but leaves the
    // texture where it is.
    auto sprite = Of(*texture);
    sprite->owned = std::move(texture);
    return sprite;
}

std::unique_ptr<Sprite> Sprite::Read(const std::filesystem::path& file)
{
    if (file.extension() != ".svg")
    {
        auto texture = Texture::Read(file);
        // Otherwise filtering at an edge would mix in the opposite one.
        texture->repeat = false;
        return Of(std::move(texture));
    }
    auto sprite = std::make_unique<Sprite>();
    std::ifstream stream(file, std::ios::binary);
    sprite->drawing = WithStopsTwice({std::istreambuf_iterator<char>(stream), {}});
    // Also makes a damaged or unreadable file fail here, on reading, and not at the first drawing.
    const Bitmap natural = Draw(sprite->drawing, 0);
    sprite->size = {natural.width, natural.height};
    return sprite;
}

TextureAtlas::Region Sprite::At(float scale, TextureAtlas& atlas)
{
    if (drawing.empty()) return {texture, {0, 0, 1, 1}};
    constexpr int Largest = 2048;
    // A size of 24 at a scale of 1.5 is drawn 36 pixels high. The lower limit keeps 0 out, which
    // would mean the natural size.
    const int height = Clamp(static_cast<int>(std::round(size.y * scale)), 1, Largest);
    // Places from an earlier generation of this atlas no longer count. Those in other atlases
    // stay.
    std::erase_if(drawn, [&](const Drawn& d) { return d.atlas == &atlas && d.generation != atlas.Generation(); });
    for (const Drawn& each : drawn)
        if (each.atlas == &atlas && each.height == height) return each.place;
    Bitmap bitmap = Draw(drawing, height);
    // Done before the bitmap enters the atlas.
    SpreadColors(bitmap);
    drawn.push_back({height, atlas.Generation(), &atlas, atlas.Add(bitmap)});
    return drawn.back().place;
}

}

#include "engine/render/texture.h"

#include <SDL_image.h>
#include <fstream>
#include <stdexcept>

namespace engine
{

namespace
{
struct FreeSurface
{
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;
}

std::unique_ptr<Texture> Texture::Decode(const void* data, size_t size)
{
    Surface read(IMG_Load_RW(SDL_RWFromConstMem(data, static_cast<int>(size)), 1));
    if (!read) throw std::runtime_error(size == 0 ? "the picture is empty" : IMG_GetError());
    Surface plain(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!plain) throw std::runtime_error(SDL_GetError());
    auto texture = std::make_unique<Texture>();
    texture->width = plain->w;
    texture->height = plain->h;
    const size_t row = static_cast<size_t>(plain->w) * 4;
    texture->pixels.resize(row * plain->h);
    for (int y = 0; y < plain->h; ++y)
        std::copy_n(static_cast<const uint8_t*>(plain->pixels) + static_cast<size_t>(y) * plain->pitch, row,
                    texture->pixels.data() + y * row);
    return texture;
}

Texture* Texture::Placeholder()
{
    static const auto texture = [] {
        auto squares = std::make_unique<Texture>();
        squares->width = squares->height = 4;
        squares->smooth = squares->mipmaps = false;
        for (int i = 0; i < 16; ++i)
            for (const int part : {255, 40, 200, 255})
                squares->pixels.push_back(static_cast<uint8_t>((i + i / 4) % 2 && part != 255 ? 20 : part));
        return squares;
    }();
    return texture.get();
}

std::unique_ptr<Texture> Texture::Read(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    std::vector<char> bytes(std::istreambuf_iterator<char>(stream), {});
    return Decode(bytes.data(), bytes.size());
}

}

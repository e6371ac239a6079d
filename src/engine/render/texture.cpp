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

// Whether a PNG lacks its last chunk, as after a download that ended early. SDL_image may wait for the rest for ever.
bool IsBrokenOff(std::string_view picture)
{
    if (!picture.starts_with("\x89PNG\r\n\x1a\n")) return false;
    constexpr size_t Frame = 12; // bytes of a chunk besides its content: length, name and check sum
    for (size_t at = 8; at + Frame <= picture.size();)
    {
        if (picture.substr(at + 4, 4) == "IEND") return false;
        size_t length = 0;
        for (const char byte : picture.substr(at, 4)) length = length << 8 | static_cast<uint8_t>(byte);
        at += length + Frame;
    }
    return true;
}
}

std::unique_ptr<Texture> Texture::Decode(const void* data, size_t size)
{
    if (IsBrokenOff({static_cast<const char*>(data), size})) throw std::runtime_error("the picture lacks its end");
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

#include "engine/render/texture.h"

#include <SDL_image.h>
#include <fmt/format.h>
#include <fstream>
#include <stdexcept>

namespace engine
{

SCENE_FIELDS(Texture)
SCENE_FIELDS(RenderTexture)

namespace
{
struct FreeSurface
{
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

constexpr std::string_view Png = "\x89PNG\r\n\x1a\n", Jpeg = "\xff\xd8";

size_t Number(std::string_view bytes) // the highest byte first
{
    size_t number = 0;
    for (const char byte : bytes) number = number << 8 | static_cast<uint8_t>(byte);
    return number;
}

// Whether a PNG lacks its last chunk, as after a download that ended early. SDL_image may wait for the rest for ever.
bool IsBrokenOff(std::string_view picture)
{
    if (!picture.starts_with(Png)) return false;
    constexpr size_t Frame = 12; // bytes of a chunk besides its content: length, name and check sum
    for (size_t at = Png.size(); at + Frame <= picture.size();)
    {
        if (picture.substr(at + 4, 4) == "IEND") return false;
        at += Number(picture.substr(at, 4)) + Frame;
    }
    return true;
}

struct Size
{
    size_t width = 0, height = 0;
};

// As the file says it; 0 where it doesn't. Nothing is unpacked for that.
Size ReadSize(std::string_view picture)
{
    if (picture.starts_with(Png) && picture.size() >= 24)
        return {Number(picture.substr(16, 4)), Number(picture.substr(20, 4))};
    if (!picture.starts_with(Jpeg)) return {};
    // Segments: 0xff, their kind, their length. Kinds 0xc0 to 0xcf begin a frame, but for three that hold tables.
    for (size_t at = Jpeg.size(); at + 9 <= picture.size() && picture[at] == '\xff';)
    {
        const auto kind = static_cast<uint8_t>(picture[at + 1]);
        if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc)
            return {Number(picture.substr(at + 7, 2)), Number(picture.substr(at + 5, 2))};
        at += kind == 0xff ? 1 : 2 + Number(picture.substr(at + 2, 2)); // 0xff alone fills gaps
    }
    return {};
}
}

void Texture::CheckPixels(size_t pixels, size_t fileSize)
{
    constexpr size_t AlwaysFine = 2048 * 2048, ForEachByte = 64; // a photograph has 2 to 20 pixels for each byte
    if (pixels > AlwaysFine + fileSize * ForEachByte)
        throw std::runtime_error(fmt::format("{} pixels are far too many for a file of {} bytes", pixels, fileSize));
}

std::unique_ptr<Texture> Texture::Decode(const void* data, size_t size)
{
    const std::string_view file(static_cast<const char*>(data), size);
    if (size == 0) throw std::runtime_error("the picture is empty");
    if (IsBrokenOff(file)) throw std::runtime_error("the picture lacks its end");
    const Size claimed = ReadSize(file);
    if (claimed.width == 0 || claimed.height == 0) throw std::runtime_error("this is neither a PNG nor a JPEG picture");
    constexpr size_t Longest = 16384; // what GPUs take
    if (std::max(claimed.width, claimed.height) > Longest)
        throw std::runtime_error(
            fmt::format("a picture of {} x {} pixels is too large", claimed.width, claimed.height));
    CheckPixels(claimed.width * claimed.height, size);
    static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG); // once, before several threads read
    static_cast<void>(formats);
    Surface read(IMG_Load_RW(SDL_RWFromConstMem(data, static_cast<int>(size)), 1));
    if (!read) throw std::runtime_error(IMG_GetError());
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

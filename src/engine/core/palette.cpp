#include "engine/core/palette.h"

#include "engine/core/assets.h"
#include "engine/core/log.h"

#include <charconv>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>

namespace engine
{

namespace
{
using Colors = std::map<std::string, Color, std::less<>>;

template <class T>
bool ReadNumber(std::string_view text, T& number, int base)
{
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    return !text.empty() && error == std::errc() && end == text.data() + text.size();
}

std::optional<Color> ParseNumbers(std::string_view text)
{
    uint32_t bits = 0;
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9) || !ReadNumber(text.substr(1), bits, 16))
        return std::nullopt;
    if (text.size() == 7) bits = bits << 8 | 0xff;
    return Color{(bits >> 24) / 255.0f, (bits >> 16 & 255) / 255.0f, (bits >> 8 & 255) / 255.0f, (bits & 255) / 255.0f};
}

Colors Load(const std::filesystem::path& file)
{
    Colors colors;
    std::ifstream stream(file);
    if (!stream) return colors;
    try
    {
        const auto json = nlohmann::json::parse(stream, nullptr, true, true);
        for (auto& [name, value] : json.items())
            if (auto color = ParseNumbers(value.get<std::string>()))
                colors[name] = *color;
            else
                log::Error("{}: \"{}\" is no colour like \"#ff8800\"", file.string(), name);
    }
    catch (const nlohmann::json::exception& error)
    {
        log::Error("{} is broken: {}", file.string(), error.what());
    }
    return colors;
}

const Colors& Current()
{
    static std::filesystem::path file;
    static Colors colors;
    const auto wanted = resources::AssetFolder() / "settings" / "colors.json";
    if (file != wanted) colors = Load(file = wanted);
    return colors;
}
}

std::optional<Color> palette::Parse(std::string_view text)
{
    if (text.starts_with('#')) return ParseNumbers(text);
    const size_t slash = std::min(text.find('/'), text.size());
    const auto found = Current().find(text.substr(0, slash));
    if (found == Current().end()) return std::nullopt;
    if (slash == text.size()) return found->second;
    int percent = 0;
    if (!ReadNumber(text.substr(slash + 1), percent, 10)) return std::nullopt;
    return found->second.WithAlpha(static_cast<float>(percent) / 100);
}

}

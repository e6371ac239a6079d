#include "engine/core/layers.h"

#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"

#include <array>
#include <fstream>
#include <nlohmann/json.hpp>

namespace engine
{

namespace
{
struct Settings
{
    std::array<std::string, layers::Count> names;
    std::array<uint32_t, layers::Count> collide;
    Settings()
    {
        names[layers::Default] = "Default";
        collide.fill(~0u);
    }
};
Settings settings;
bool isLoaded = false;

Settings& Loaded()
{
    if (!std::exchange(isLoaded, true)) layers::LoadSettings();
    return settings;
}

uint32_t Bits(std::initializer_list<std::string_view> names)
{
    uint32_t bits = 0;
    for (std::string_view name : names)
        if (int layer = layers::Index(name); layer >= 0) bits |= 1u << layer;
    return bits;
}
}

// {"layers": ["Default", "Car", ...], "apart": [["Car", "Ghost"], ...]}
void layers::LoadSettings()
{
    isLoaded = true;
    settings = {};
    auto file = resources::AssetFolder() / "settings" / "layers.json";
    std::ifstream stream(file);
    if (!stream) return;
    try
    {
        Json json = Json::parse(stream, nullptr, true, true);
        int next = 0;
        for (const Json& name : json.at("layers"))
            if (next < Count) settings.names[next++] = name.get<std::string>();
        for (const Json& pair : json.value("apart", Json::array()))
        {
            int a = Index(pair.at(0).get<std::string>()), b = Index(pair.at(1).get<std::string>());
            if (a < 0 || b < 0)
                log::Error("{}: \"apart\" names a layer that there isn't: {}", file.string(), pair.dump());
            else
                SetCollide(a, b, false);
        }
    }
    catch (const Json::exception& error)
    {
        log::Error("{} is broken: {}", file.string(), error.what());
    }
}

int layers::Index(std::string_view name)
{
    auto& names = Loaded().names;
    auto found = name.empty() ? names.end() : std::ranges::find(names, name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

bool layers::Collide(int a, int b) { return Loaded().collide[a] >> b & 1; }

void layers::SetCollide(int a, int b, bool collide)
{
    auto set = [&](int from, int to) {
        uint32_t& bits = Loaded().collide[from];
        bits = collide ? bits | 1u << to : bits & ~(1u << to);
    };
    set(a, b);
    set(b, a);
}

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) { return {Bits(names)}; }
LayerMask LayerMask::AllBut(std::initializer_list<std::string_view> names) { return {~Bits(names)}; }

void FieldTraits<LayerMask>::Read(FieldReader& reader, LayerMask& value)
{
    if (reader.Value() == "all") return void(value = {});
    if (!reader.Value().is_array()) return reader.Problem("expected a list of layers, or \"all\"");
    value.bits = 0;
    for (const Json& name : reader.Value())
    {
        int layer = name.is_string() ? layers::Index(name.get_ref<const std::string&>()) : -1;
        layer < 0 ? reader.Problem("there is no layer " + name.dump()) : void(value.bits |= 1u << layer);
    }
}

}

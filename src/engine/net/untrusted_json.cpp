#include "engine/net/untrusted_json.h"

#include <algorithm>

namespace engine
{

namespace
{
bool FitsInto(const nlohmann::json& json, int levels)
{
    return !json.is_structured() ||
           (levels > 0 && std::ranges::all_of(json, [&](const auto& inner) { return FitsInto(inner, levels - 1); }));
}
}

std::optional<nlohmann::json> net::ParseUntrustedJson(std::string_view text)
{
    auto json = nlohmann::json::parse(text, nullptr, false, true); // with comments
    if (json.is_discarded() || !FitsInto(json, 64)) return std::nullopt;
    return json;
}

}

#include "engine/core/json_nesting.h"

#include <algorithm>
#include <nlohmann/json.hpp>

bool engine::detail::FitsInto(const nlohmann::json& json, int levels)
{
    return !json.is_structured() ||
           (levels > 0 && std::ranges::all_of(json, [&](const auto& inner) { return FitsInto(inner, levels - 1); }));
}

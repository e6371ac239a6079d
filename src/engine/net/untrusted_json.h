// JSON that comes from outside: from a server, or from a file that somebody may have changed.
#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string_view>

namespace engine::net
{

// None for what is no JSON, and for what nests more than 64 levels deep: copying or writing it could exhaust the stack.
std::optional<nlohmann::json> ParseUntrustedJson(std::string_view text);

}

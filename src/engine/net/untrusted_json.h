// JSON that comes from outside: from a server, or from a file that may have been changed. All that the game reads above the
// engine goes through here, since remote values replace what ships.
#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string_view>

namespace engine::net
{

// With comments. None for what is no JSON, and for what nests more than 64 levels deep: copying or writing it could exhaust the
// stack. `problem` then says where it is wrong.
std::optional<nlohmann::json> ParseUntrustedJson(std::string_view text, std::string* problem = nullptr);

}

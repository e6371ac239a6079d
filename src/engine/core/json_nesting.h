// Copying, writing or destroying a value that nests too deep exhausts the stack.
#pragma once

#include <nlohmann/json_fwd.hpp>

namespace engine::detail
{

inline constexpr int JsonLevels = 64; // more than authors write
bool FitsInto(const nlohmann::json& json, int levels);

}

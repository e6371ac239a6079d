// The game's colours by name, from assets/settings/colors.json. Wherever authored data or a rich text takes a
// colour, it may say "gold" or, with 40 percent opacity, "ink/40".
#pragma once

#include "engine/core/math.h"

#include <optional>
#include <string_view>

namespace engine::palette
{

// A name, or "#rrggbb" or "#rrggbbaa".
std::optional<Color> Parse(std::string_view text);

}

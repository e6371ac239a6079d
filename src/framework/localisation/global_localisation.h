// The game's texts in the player's language.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace framework::GlobalLocalisation
{

// The name of the current language: "French".
std::string Language();

// In the current language unless another is named; none where the key has no text.
std::optional<std::string> GetText(std::string_view key, std::string_view language = "");

}

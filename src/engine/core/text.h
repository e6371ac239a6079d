// Small things done to texts. All text is UTF-8.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine::text
{

// Languages are given by their code; "tr" has rules of its own.
std::string ToUpper(std::string_view text, std::string_view language = "");
std::string ToLower(std::string_view text, std::string_view language = "");
// Every word with a capital; a word that is all capitals stays.
std::string ToTitle(std::string_view text, std::string_view language = "");
// The first letter as a capital, the rest small.
std::string ToSentence(std::string_view text, std::string_view language = "");

std::u32string Decode(std::string_view text); // broken bytes become U+FFFD
std::string Encode(std::u32string_view text);

std::vector<std::string> Split(std::string_view text, char separator);
std::string Trim(std::string_view text);
std::string Replace(std::string text, std::string_view what, std::string_view with);
// The name that a misspelt one, or one without its folder, probably means; empty where none comes near.
std::string Nearest(std::string_view misspelt, const std::vector<std::string>& names);
// The end of a message: '; did you mean "Lamp"?', or nothing.
std::string DidYouMean(std::string_view nearest);

}

// Fills the placeholders of a translated text: "{0} of {1:00}".
#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

namespace framework
{

// A number or a text that goes into a placeholder.
struct TextParameter
{
    template <class T>
    requires std::is_integral_v<T> TextParameter(T number) : value(static_cast<long long>(number)) {}
    TextParameter(double number) : value(number) {}
    TextParameter(float number) : value(number) {}
    TextParameter(std::string text) : value(std::move(text)) {}
    TextParameter(std::string_view text) : value(std::string(text)) {}
    TextParameter(const char* text) : value(std::string(text)) {}

    std::variant<long long, double, float, std::string> value;
};
using TextParameters = std::vector<TextParameter>;

// {0} is the first parameter. Numbers may have a format: {0:00} and {0:D2} pad with zeros, {0:F3} and
// {0:0.00} fix the decimals, {0:N2} also parts the thousands, {0:0.##} leaves trailing zeros out. {{ and }} are braces. A placeholder that
// makes no sense, or whose parameter is missing, stays in the text as it is: a translator's slip must not
// cost the player the message.
std::string FormatText(std::string_view text, const TextParameters& parameters);

}

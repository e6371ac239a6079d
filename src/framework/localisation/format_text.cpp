#include "framework/localisation/format_text.h"

#include <charconv>
#include <fmt/format.h>
#include <optional>

namespace framework
{

namespace
{

std::string Plain(const TextParameter& parameter)
{
    return std::visit(
        [](const auto& value) -> std::string {
            if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::string>)
                return value;
            else
                return fmt::format("{}", value); // the shortest text that reads back as the same number
        },
        parameter.value);
}

double Number(const TextParameter& parameter)
{
    return std::visit(
        [](const auto& value) -> double {
            if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::string>)
                return 0;
            else
                return static_cast<double>(value);
        },
        parameter.value);
}

// Halves go up, away from zero, as people do it; and what is left of -0.001 has no sign.
double Rounded(double number, int decimals)
{
    const double scale = std::pow(10, decimals);
    return std::round(number * scale) / scale + 0.0;
}

std::string WithThousands(std::string number)
{
    const size_t first = number.starts_with('-') ? 1 : 0;
    for (size_t at = std::min(number.find('.'), number.size()); at > first + 3;) number.insert(at -= 3, 1, ',');
    return number;
}

// "D2", "F3", "N0", or a picture of the number: "00", "#0", "0.##".
std::optional<std::string> Formatted(const TextParameter& parameter, std::string_view format)
{
    if (std::holds_alternative<std::string>(parameter.value)) return Plain(parameter);
    double number = Number(parameter);
    if (format[0] == 'D' || format[0] == 'F' || format[0] == 'N')
    {
        int digits = format[0] == 'D' ? 1 : 2;
        std::string_view count = format.substr(1);
        if (!count.empty() && std::from_chars(count.data(), count.data() + count.size(), digits).ptr != count.end())
            return std::nullopt;
        if (digits < 0 || digits > 99) return std::nullopt;
        if (format[0] == 'D')
        {
            long long whole = static_cast<long long>(number);
            return fmt::format("{}{:0{}}", whole < 0 ? "-" : "", std::abs(whole), digits);
        }
        const std::string text = fmt::format("{:.{}f}", Rounded(number, digits), digits);
        return format[0] == 'N' ? WithThousands(text) : text;
    }
    if (format.find_first_not_of("0#.") != std::string_view::npos) return std::nullopt;
    size_t dot = std::min(format.find('.'), format.size());
    std::string_view decimals = format.substr(std::min(dot + 1, format.size()));
    int wholeDigits = static_cast<int>(std::ranges::count(format.substr(0, dot), '0'));
    number = Rounded(number, static_cast<int>(decimals.size()));
    size_t fixed = std::min(decimals.find_last_of('0') + 1, decimals.size()); // without one: npos + 1 is 0
    std::string text = fmt::format("{:.{}f}", std::abs(number), decimals.size());
    while (decimals.size() > fixed && text.back() == '0')
    {
        text.pop_back();
        decimals.remove_suffix(1);
    }
    if (text.back() == '.') text.pop_back();
    int pad = wholeDigits - static_cast<int>(std::min(text.find('.'), text.size()));
    return (number < 0 ? "-" : "") + std::string(std::max(pad, 0), '0') + text;
}

}

std::string FormatText(std::string_view text, const TextParameters& parameters)
{
    std::string result;
    for (size_t i = 0; i < text.size(); ++i)
    {
        const char c = text[i];
        const bool doubled = i + 1 < text.size() && text[i + 1] == c;
        if ((c == '{' || c == '}') && doubled)
        {
            result += c;
            ++i;
            continue;
        }
        size_t end = c == '{' ? text.find('}', i) : std::string_view::npos;
        if (end != std::string_view::npos)
        {
            std::string_view inside = text.substr(i + 1, end - i - 1);
            size_t index = 0;
            auto [rest, error] = std::from_chars(inside.data(), inside.data() + inside.size(), index);
            std::string_view format(rest, inside.data() + inside.size() - rest);
            if (error == std::errc() && index < parameters.size())
            {
                std::optional<std::string> filled;
                if (format.empty())
                    filled = Plain(parameters[index]);
                else if (format[0] == ':' && format.size() > 1)
                    filled = Formatted(parameters[index], format.substr(1));
                if (filled)
                {
                    result += *filled;
                    i = end;
                    continue;
                }
            }
        }
        result += c;
    }
    return result;
}

}

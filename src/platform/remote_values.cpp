#include "platform/remote_values.h"

#include <charconv>
#include <fmt/format.h>
#include <stdexcept>

namespace platform
{

namespace
{
template <class Number>
Number Parse(std::string_view key, const std::string& text)
{
    Number number;
    const char* end = text.data() + text.size();
    auto [stopped, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || stopped != end)
        throw std::invalid_argument(fmt::format("the remote value {} is \"{}\", which is no such number", key, text));
    return number;
}
}

int64_t RemoteValueService::Int(std::string_view key) const { return Parse<int64_t>(key, Text(key)); }
double RemoteValueService::Float(std::string_view key) const { return Parse<double>(key, Text(key)); }

}

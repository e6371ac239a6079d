// The names of an enumeration's members, read from the compiler: no tables to keep.
#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace engine
{

namespace detail
{
// Members with values from 0 to 127 have names; that is every enumeration that is stored or authored.
inline constexpr int NamedValues = 128;

template <class E, E Value>
constexpr std::string_view MemberName()
{
    std::string_view text =
        __PRETTY_FUNCTION__; // "... [E = Gear, Value = Gear::Drive]", or "(Gear)5" where no member is
    size_t start = text.find("Value = ") + 8;
    std::string_view name = text.substr(start, text.find_first_of(";]", start) - start);
    name.remove_prefix(name.find_last_of(":)") + 1);
    return name.empty() || name[0] == '-' || (name[0] >= '0' && name[0] <= '9') ? std::string_view() : name;
}

template <class E, int... Values>
constexpr auto MemberNames(std::integer_sequence<int, Values...>)
{
    return std::array<std::string_view, sizeof...(Values)>{MemberName<E, static_cast<E>(Values)>()...};
}

template <class E>
inline constexpr auto memberNames = MemberNames<E>(std::make_integer_sequence<int, NamedValues>());
}

// Empty for a value without a member.
template <class E>
requires std::is_enum_v<E>
constexpr std::string_view EnumName(E value)
{
    auto number = static_cast<long long>(value);
    return number >= 0 && number < detail::NamedValues ? detail::memberNames<E>[number] : std::string_view();
}

template <class E>
requires std::is_enum_v<E>
constexpr std::optional<E> ParseEnum(std::string_view name)
{
    if (!name.empty())
        for (int i = 0; i < detail::NamedValues; ++i)
            if (detail::memberNames<E>[i] == name) return static_cast<E>(i);
    return std::nullopt;
}

}

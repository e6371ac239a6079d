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
using MemberNames = std::array<std::string_view, NamedValues>; // by value; empty where there is no member

MemberNames ReadMemberNames(std::string_view text);
std::optional<int> FindMember(const MemberNames& names, std::string_view name);

// "... Values = <Gear::Park, (Gear)1, ...>]": the compiler writes all names at once, and the game takes them apart, which
// would keep the compiler busy for long.
template <class E, E... Values>
const char* TextOfMembers()
{
    return __PRETTY_FUNCTION__;
}
template <class E, int... Values>
const MemberNames& NamesOf(std::integer_sequence<int, Values...>)
{
    static const MemberNames names = ReadMemberNames(TextOfMembers<E, static_cast<E>(Values)...>());
    return names;
}
}

template <class E>
requires std::is_enum_v<E>
const detail::MemberNames& EnumNames()
{
    return detail::NamesOf<E>(std::make_integer_sequence<int, detail::NamedValues>());
}

// Empty for a value without a member.
template <class E>
requires std::is_enum_v<E> std::string_view EnumName(E value)
{
    const auto number = static_cast<long long>(value);
    return number >= 0 && number < detail::NamedValues ? EnumNames<E>()[number] : std::string_view();
}

template <class E>
requires std::is_enum_v<E> std::optional<E> ParseEnum(std::string_view name)
{
    const std::optional<int> value = detail::FindMember(EnumNames<E>(), name);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

}

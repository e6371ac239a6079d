// A value that scene data hands to an operation: nothing, or one bool, int, float, text or object.
#pragma once

#include "engine/core/ref.h"

#include <string>
#include <variant>

namespace engine
{

using Value = std::variant<std::monostate, bool, int, float, std::string, Ref<Tracked>>;

// In the order of Value.
enum class ValueKind { Nothing, Bool, Int, Float, Text, Object };
inline ValueKind KindOf(const Value& value) { return static_cast<ValueKind>(value.index()); }

// "a text", for messages.
inline std::string_view Describe(ValueKind kind)
{
    constexpr std::string_view Names[] = {"nothing", "a bool", "a whole number", "a number", "a text", "an object"};
    return Names[static_cast<size_t>(kind)];
}

template <class T>
Value ToValue(const T& value)
{
    if constexpr (std::is_same_v<T, bool>)
        return value;
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
        return static_cast<int>(value);
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<float>(value);
    else if constexpr (std::is_convertible_v<const T&, std::string>)
        return std::string(value);
    else if constexpr (std::is_convertible_v<const T&, Tracked*>)
        return Ref<Tracked>(static_cast<Tracked*>(value));
    else if constexpr (std::is_base_of_v<Tracked, T>)
        return Ref<Tracked>(const_cast<T&>(value));
    else
        return std::monostate(); // records stay in code
}

}

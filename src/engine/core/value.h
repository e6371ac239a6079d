// A value that scene data hands to an operation: nothing, or one bool, int, float, text or object.
#pragma once

#include "engine/core/ref.h"

#include <string>
#include <variant>

namespace engine
{

using Value = std::variant<std::monostate, bool, int, float, std::string, Ref<Tracked>>;

// "a text", for messages.
inline std::string_view KindOf(const Value& value)
{
    constexpr std::string_view Names[] = {"nothing", "a bool", "a whole number", "a number", "a text", "an object"};
    return Names[value.index()];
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

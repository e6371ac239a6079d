// A stored property in one line:
//
//     static inline Stored<int> LevelsWon{"LevelsWon", 0};
//     static inline Stored<ControlType> Controls{"Controls", ControlType::STEERING, Saves::Later};
//
//     LevelsWon = LevelsWon + 1;
//
// The store is read on every access, so there is nothing to load. Bools are stored as 0 and 1 and are true only for 1,
// enumerations by their member's name, vectors and colours as a text of their numbers.
#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/math.h"
#include "engine/storage/preferences.h"

#include <concepts>
#include <functional>
#include <string>
#include <type_traits>

namespace engine
{

enum class Saves { AtOnce, Later };

namespace detail
{
template <class T>
inline constexpr int storedNumbers = 0; // of a type that is stored as a text of floats
template <>
inline constexpr int storedNumbers<Vector2> = 2;
template <>
inline constexpr int storedNumbers<Vector3> = 3;
template <>
inline constexpr int storedNumbers<Color> = 4;

std::string WriteNumbers(const float* numbers, int count);
bool ReadNumbers(std::string_view text, float* numbers, int count); // false, and nothing read, for any other text
}

template <class T>
T LoadStored(std::string_view key, const T& fallback)
{
    if constexpr (std::is_same_v<T, bool>)
        return preferences::GetInt(key, fallback ? 1 : 0) == 1;
    else if constexpr (std::is_enum_v<T>)
        return ParseEnum<T>(preferences::GetText(key)).value_or(fallback);
    else if constexpr (std::is_integral_v<T>)
        return preferences::GetInt(key, fallback);
    else if constexpr (std::is_floating_point_v<T>)
        return preferences::GetFloat(key, fallback);
    else if constexpr (constexpr int count = detail::storedNumbers<T>)
    {
        T value = fallback;
        detail::ReadNumbers(preferences::GetText(key), reinterpret_cast<float*>(&value), count);
        return value;
    }
    else
        return preferences::GetText(key, fallback);
}

template <class T>
void SaveStored(std::string_view key, const T& value)
{
    if constexpr (std::is_same_v<T, bool>)
        preferences::SetInt(key, value ? 1 : 0);
    else if constexpr (std::is_enum_v<T>)
        preferences::SetText(key, EnumName(value));
    else if constexpr (std::is_integral_v<T>)
        preferences::SetInt(key, value);
    else if constexpr (std::is_floating_point_v<T>)
        preferences::SetFloat(key, value);
    else if constexpr (constexpr int count = detail::storedNumbers<T>)
        preferences::SetText(key, detail::WriteNumbers(reinterpret_cast<const float*>(&value), count));
    else
        preferences::SetText(key, value);
}

template <class T>
class Stored
{
public:
    Stored(std::string key, T fallback, Saves saves = Saves::AtOnce)
        : key(std::move(key)), fallback([fallback] { return fallback; }), saves(saves)
    {
    }
    // For a default that depends on other settings.
    template <std::invocable F>
    Stored(std::string key, F fallback, Saves saves = Saves::AtOnce)
        : key(std::move(key)), fallback(std::move(fallback)), saves(saves)
    {
    }

    T Get() const { return preferences::Has(key) ? LoadStored<T>(key, fallback()) : fallback(); }
    operator T() const { return Get(); }
    const Stored& operator=(const T& value) const
    {
        SaveStored(key, value);
        if (saves == Saves::AtOnce) preferences::Save();
        return *this;
    }
    // Takes over the value, not the key.
    const Stored& operator=(const Stored& other) const { return *this = other.Get(); }
    bool IsSet() const { return preferences::Has(key); }
    void Reset() const { preferences::Delete(key); }
    const std::string& Key() const { return key; }

private:
    std::string key;
    std::function<T()> fallback;
    Saves saves;
};

}

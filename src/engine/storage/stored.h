// A saved property in one line:
//
//     static inline Stored<int> LevelsWon{"LevelsWon", 0};
//     static inline Stored<ControlType> Controls{"Controls", ControlType::STEERING, Saves::Later};
//
//     static inline Stored<int> Coins{"Coins", 0, AtLeast(0)};                       // written within its limits
//     static inline Stored<ControlType, int> Controls{"Controls", ControlType::TILT}; // kept as its number
//     Stored<bool> IsOwned(const std::string& car) { return {"Owned_" + car, false}; }
//
//     LevelsWon = LevelsWon + 1;
//
// The store is read on every access, so there is nothing to load. Bools are stored as 0 and 1 and are true only for 1,
// enumerations by their member's name, vectors and colours as a text of their numbers, lists as Base64 (stored.cpp).
#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/math.h"
#include "engine/storage/preferences.h"

#include <algorithm>
#include <concepts>
#include <functional>
#include <limits>
#include <string>
#include <type_traits>
#include <vector>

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

template <class T>
inline constexpr bool isList = false; // of bools, ints, floats or texts
template <class T>
inline constexpr bool isList<std::vector<T>> = true;
template <class T>
std::string WriteStoredList(const std::vector<T>& values);
template <class T>
std::vector<T> ReadStoredList(std::string_view key); // empty, and logged, for a text that is no such list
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
    else if constexpr (detail::isList<T>)
        return preferences::Has(key) ? detail::ReadStoredList<typename T::value_type>(key) : fallback;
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
    else if constexpr (detail::isList<T>)
        preferences::SetText(key, detail::WriteStoredList(value));
    else
        preferences::SetText(key, value);
}

struct StoredLimits
{
    int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
};
constexpr StoredLimits AtLeast(int least) { return {.least = least}; }
constexpr StoredLimits AtMost(int most) { return {.most = most}; }

// What the game reads and never writes: tuning that a save may bring along.
template <class T, class Kept = T>
class ReadOnlyStored
{
public:
    ReadOnlyStored(std::string key, T fallback) : key(std::move(key)), fallback([fallback] { return fallback; }) {}
    // For a default that depends on other settings.
    template <std::invocable F>
    ReadOnlyStored(std::string key, F fallback) : key(std::move(key)), fallback(std::move(fallback))
    {
    }

    T Get() const
    {
        if (!IsSet()) return fallback();
        if constexpr (std::is_same_v<T, Kept>)
            return LoadStored<T>(key, fallback());
        else
            return static_cast<T>(LoadStored<Kept>(key, static_cast<Kept>(fallback())));
    }
    operator T() const { return Get(); }
    bool IsSet() const { return preferences::Has(key); }
    const std::string& Key() const { return key; }

    // Numbers and members compare as themselves.
    friend bool operator==(const ReadOnlyStored& a, const ReadOnlyStored& b) requires std::is_same_v<T, std::string>
    {
        return a.Get() == b.Get();
    }
    friend bool operator==(const ReadOnlyStored& a, std::string_view b) requires std::is_same_v<T, std::string>
    {
        return a.Get() == b;
    }

protected:
    std::string key;
    std::function<T()> fallback;
};

template <class T, class Kept = T>
class Stored : public ReadOnlyStored<T, Kept>
{
public:
    template <class Fallback>
    Stored(std::string key, Fallback fallback, Saves saves = Saves::AtOnce)
        : ReadOnlyStored<T, Kept>(std::move(key), std::move(fallback)), saves(saves)
    {
    }
    Stored(std::string key, T fallback, StoredLimits limits)
        : ReadOnlyStored<T, Kept>(std::move(key), std::move(fallback)), limits(limits)
    {
    }

    Stored& operator=(const T& value)
    {
        if constexpr (std::is_same_v<T, int>)
            SaveStored(this->key, static_cast<Kept>(std::clamp(value, limits.least, limits.most)));
        else if constexpr (std::is_same_v<T, Kept>)
            SaveStored(this->key, value);
        else
            SaveStored(this->key, static_cast<Kept>(value));
        if (saves == Saves::AtOnce) preferences::Save();
        return *this;
    }
    // Takes over the value, not the key.
    Stored& operator=(const Stored& other) { return *this = other.Get(); }
    void Reset() { preferences::Delete(this->key); }

private:
    Saves saves = Saves::AtOnce;
    StoredLimits limits;
};

}

// A hash to detect changes by: what has the same one as in the last frame need not be drawn
// anew.
#pragma once

#include "engine/core/math.h"

#include <bit>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string_view>

namespace engine
{

class Fingerprint
{
public:
    uint64_t Value() const { return value; }

    template <class... T>
    void Add(const T&... parts)
    {
        (Take(parts), ...);
    }

private:
    void Mix(uint64_t part)
    {
        value = (std::rotl(value, 23) ^ part) * 0x9e3779b97f4a7c15;
        value ^= value >> 32;
    }
    void MixText(std::string_view text)
    {
        Mix(text.size());
        MixBytes(text.data(), text.size());
    }
    void MixBytes(const char* bytes, size_t count)
    {
        for (size_t at = 0; at < count; at += 8)
        {
            uint64_t part = 0;
            std::memcpy(&part, bytes + at, std::min<size_t>(8, count - at));
            Mix(part);
        }
    }
    template <class T>
    void Take(const std::optional<T>& part)
    {
        Mix(part.has_value());
        if (part) Take(*part);
    }
    // Texts, and numbers, vectors, colours and addresses: values without gaps between their parts.
    template <class T>
    void Take(const T& part)
    {
        if constexpr (std::is_convertible_v<const T&, std::string_view>)
            MixText(part);
        else
            MixBytes(reinterpret_cast<const char*>(&part), sizeof(T));
    }

    uint64_t value = 0;
};

}

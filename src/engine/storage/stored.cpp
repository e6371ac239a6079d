#include "engine/storage/stored.h"

#include "engine/core/log.h"

#include <charconv>
#include <cstring>

namespace engine
{

namespace
{

// A stored list is the Base64 text of these bytes, whole numbers little-endian:
//
//     ints, floats   the tag, then 4 bytes each
//     bools          the tag, how many, then eight to a byte, the lowest bit first
//     texts          the tag, then each as its length in bytes and its bytes
enum ListTag : char { Floats = 0, Ints = 1, Bools = 2, Texts = 3 };
template <class T>
constexpr ListTag TagOf = std::is_same_v<T, bool>    ? Bools
                          : std::is_same_v<T, int>   ? Ints
                          : std::is_same_v<T, float> ? Floats
                                                     : Texts;

constexpr std::string_view Base64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::string_view bytes)
{
    std::string text;
    for (size_t i = 0; i < bytes.size(); i += 3)
    {
        uint32_t three = 0;
        for (size_t k = 0; k < 3; ++k) three = three << 8 | (i + k < bytes.size() ? uint8_t(bytes[i + k]) : 0);
        for (size_t k = 0; k < 4; ++k) text += i + k > bytes.size() ? '=' : Base64[three >> (18 - 6 * k) & 63];
    }
    return text;
}

// Empty where the text is none.
std::string FromBase64(std::string_view text)
{
    if (text.size() % 4 != 0) return {};
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding) text.remove_suffix(1);
    std::string bytes;
    uint32_t bits = 0;
    int count = 0;
    for (char letter : text)
    {
        const size_t six = Base64.find(letter);
        if (six == std::string_view::npos) return {};
        bits = bits << 6 | six;
        if ((count += 6) >= 8) bytes += static_cast<char>(bits >> (count -= 8));
    }
    return bytes;
}

template <class T>
void Append(std::string& bytes, T number)
{
    bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

template <class T>
bool Take(std::string_view& bytes, T& number)
{
    if (bytes.size() < sizeof number) return false;
    std::memcpy(&number, bytes.data(), sizeof number);
    bytes.remove_prefix(sizeof number);
    return true;
}

// Whether the bytes are such a list, to their end.
template <class T>
bool Decode(std::string_view bytes, std::vector<T>& values)
{
    if (bytes.empty() || bytes[0] != TagOf<T>) return false;
    bytes.remove_prefix(1);
    int count = 0;
    if constexpr (std::is_same_v<T, bool>)
    {
        if (!Take(bytes, count) || count < 0 || bytes.size() != (size_t(count) + 7) / 8) return false;
        for (int i = 0; i < count; ++i) values.push_back(bytes[i / 8] >> i % 8 & 1);
        return true;
    }
    else if constexpr (std::is_same_v<T, std::string>)
        while (Take(bytes, count))
        {
            if (count < 0 || size_t(count) > bytes.size()) return false;
            values.emplace_back(bytes.substr(0, count));
            bytes.remove_prefix(count);
        }
    else
        for (T value; Take(bytes, value);) values.push_back(value);
    return bytes.empty();
}

}

template <class T>
std::string detail::WriteStoredList(const std::vector<T>& values)
{
    std::string bytes{TagOf<T>};
    if constexpr (std::is_same_v<T, bool>)
    {
        Append(bytes, static_cast<int>(values.size()));
        const size_t start = bytes.size();
        bytes.resize(start + (values.size() + 7) / 8);
        for (size_t i = 0; i < values.size(); ++i) bytes[start + i / 8] |= values[i] << i % 8;
    }
    else
        for (const T& value : values)
            if constexpr (std::is_same_v<T, std::string>)
            {
                Append(bytes, static_cast<int>(value.size()));
                bytes += value;
            }
            else
                Append(bytes, value);
    return ToBase64(bytes);
}

template <class T>
std::vector<T> detail::ReadStoredList(std::string_view key)
{
    std::vector<T> values;
    if (Decode(FromBase64(preferences::GetText(key)), values)) return values;
    log::Error("what is stored as {} is no such list; it reads as empty", key);
    return {};
}

template std::string detail::WriteStoredList(const std::vector<bool>&);
template std::string detail::WriteStoredList(const std::vector<int>&);
template std::string detail::WriteStoredList(const std::vector<float>&);
template std::string detail::WriteStoredList(const std::vector<std::string>&);
template std::vector<bool> detail::ReadStoredList(std::string_view);
template std::vector<int> detail::ReadStoredList(std::string_view);
template std::vector<float> detail::ReadStoredList(std::string_view);
template std::vector<std::string> detail::ReadStoredList(std::string_view);

std::string detail::WriteNumbers(const float* numbers, int count)
{
    return fmt::format("{}", fmt::join(numbers, numbers + count, " ")); // the shortest that reads back the same
}

bool detail::ReadNumbers(std::string_view text, float* numbers, int count)
{
    std::array<float, 4> read{};
    const char* at = text.data();
    const char* end = at + text.size();
    for (int i = 0; i < count; ++i)
    {
        if (i > 0 && (at == end || *at++ != ' ')) return false;
        auto [next, error] = std::from_chars(at, end, read[i]);
        if (error != std::errc()) return false;
        at = next;
    }
    if (at != end) return false;
    std::copy_n(read.begin(), count, numbers);
    return true;
}

}

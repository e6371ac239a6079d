#include "content/cache/cache_index.h"

#include <cstring>
#include <optional>

// A count of 32 bits, then for each record two texts, two numbers of 64 bits and a byte; least significant byte first. Before a text
// stands its length in bytes, seven bits at a time, the lowest first; all but the last have their high bit set.

namespace
{

template <class T>
void AppendNumber(std::string& bytes, T number)
{
    bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

void AppendText(std::string& bytes, const std::string& text)
{
    size_t length = text.size();
    for (; length >= 0x80; length >>= 7) bytes += static_cast<char>(length | 0x80);
    bytes += static_cast<char>(length);
    bytes += text;
}

// After the first damage it finds nothing more.
class IndexReader
{
public:
    explicit IndexReader(std::string_view bytes) : rest(bytes) {}

    template <class T>
    std::optional<T> Number()
    {
        const auto bytes = Take(sizeof(T));
        if (!bytes) return std::nullopt;
        T number;
        std::memcpy(&number, bytes->data(), sizeof number);
        return number;
    }

    std::optional<std::string> Text()
    {
        uint32_t length = 0;
        for (int shift = 0; shift < 32; shift += 7)
        {
            const auto byte = Number<uint8_t>();
            if (!byte) return std::nullopt;
            length |= (*byte & 0x7fu) << shift;
            if (*byte < 0x80)
            {
                const auto text = Take(length);
                return text ? std::optional<std::string>(*text) : std::nullopt;
            }
        }
        rest = {};
        return std::nullopt;
    }

private:
    std::optional<std::string_view> Take(size_t count)
    {
        if (count > rest.size())
        {
            rest = {};
            return std::nullopt;
        }
        const std::string_view taken = rest.substr(0, count);
        rest.remove_prefix(count);
        return taken;
    }

    std::string_view rest;
};

}

std::string WriteCacheIndex(const std::vector<CacheInfo>& records)
{
    std::string bytes;
    AppendNumber(bytes, static_cast<int32_t>(records.size()));
    for (const CacheInfo& info : records)
    {
        AppendText(bytes, info.Uri);
        AppendText(bytes, info.filePath);
        AppendNumber(bytes, info.ProcessedBytes);
        AppendNumber(bytes, info.DownloadLength);
        AppendNumber(bytes, static_cast<uint8_t>(info.fileDownloaded));
    }
    return bytes;
}

std::vector<CacheInfo> ReadCacheIndex(std::string_view bytes)
{
    IndexReader reader(bytes);
    std::vector<CacheInfo> records;
    for (int32_t left = reader.Number<int32_t>().value_or(0); left > 0; --left)
    {
        const auto uri = reader.Text(), filePath = reader.Text();
        const auto processed = reader.Number<int64_t>(), length = reader.Number<int64_t>();
        const auto isDownloaded = reader.Number<uint8_t>();
        if (!isDownloaded) break; // nothing follows what is missing
        records.push_back({*uri, *filePath, *processed, *length, *isDownloaded != 0});
    }
    return records;
}

// Writes small binary glTF files.
#pragma once

#include <cstring>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

class GlbWriter
{
public:
    nlohmann::json json = {{"asset", {{"version", "2.0"}}}};

    // Returns the number of the accessor.
    template <class T>
    int Add(const std::vector<T>& values, int kind, const char* type, int components, bool normalized = false)
    {
        int view = AddBytes({reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T)});
        json["accessors"].push_back({{"bufferView", view},
                                     {"componentType", kind},
                                     {"count", values.size() / components},
                                     {"normalized", normalized},
                                     {"type", type}});
        return static_cast<int>(json["accessors"].size()) - 1;
    }
    int AddBytes(const std::string& bytes)
    {
        json["bufferViews"].push_back({{"buffer", 0}, {"byteOffset", binary.size()}, {"byteLength", bytes.size()}});
        binary += bytes;
        binary.resize((binary.size() + 3) / 4 * 4);
        return static_cast<int>(json["bufferViews"].size()) - 1;
    }

    std::string Bytes() const
    {
        std::string text = json.dump();
        text.resize((text.size() + 3) / 4 * 4, ' ');
        std::string body = Chunk("JSON", text) + Chunk(std::string("BIN\0", 4), binary);
        return "glTF" + Number(2) + Number(12 + body.size()) + body;
    }

private:
    static std::string Number(size_t value)
    {
        const auto number = static_cast<uint32_t>(value);
        return {reinterpret_cast<const char*>(&number), 4};
    }
    static std::string Chunk(const std::string& kind, const std::string& bytes)
    {
        return Number(bytes.size()) + kind + bytes;
    }

    std::string binary;
};

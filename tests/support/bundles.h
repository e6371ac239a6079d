// Bundles for a test, as the script makes them.
#pragma once

#include "content/bundles/asset_bundle.h"

#include <nlohmann/json.hpp>

// Of files by their paths.
inline std::string PackBundle(const std::vector<std::pair<std::string, std::string>>& files)
{
    const auto number = [](size_t value) {
        const auto bytes = static_cast<uint32_t>(value);
        return std::string(reinterpret_cast<const char*>(&bytes), sizeof bytes);
    };
    nlohmann::json list{{"files", nlohmann::json::array()}};
    std::string contents;
    for (const auto& [path, content] : files)
    {
        list["files"].push_back({{"path", path}, {"size", content.size()}});
        contents += content;
    }
    const std::string text = list.dump(), rest = number(text.size()) + text + contents;
    return "BUNDLE1\n" + number(Crc32(rest)) + rest;
}

// What the resources keep, for the source files behind assets.h.
#pragma once

#include "engine/core/assets.h"

#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>

namespace engine
{

struct AssetStore
{
    using Key = std::pair<std::type_index, std::string>; // kind and path

    std::filesystem::path folder;
    std::vector<std::filesystem::path> added; // further ones with resources
    std::mutex guard;                         // of these: scenes that load look for files too
    std::map<Key, std::unique_ptr<Tracked>> loaded;
    std::map<std::filesystem::path, nlohmann::json> documents; // read ahead of a scene that is loading
    std::vector<std::string> openTemplates;                    // being read, each for the one before

    static AssetStore& Get();
    // Empty for what tries to climb out of the folder. Authored paths may use either slash.
    static std::string CleanPath(std::string_view path);
    static std::filesystem::path SceneFile(std::string_view name);
    // Empty where there is none.
    static std::filesystem::path FindFile(const std::string& path, const detail::AssetKind& kind);
    // Others were downloaded: anything may stand in them.
    static bool IsShipped(const std::filesystem::path& file);
    // Throws where the file is broken.
    static nlohmann::json ReadDocument(const std::filesystem::path& file);
    // The same, or what has been read ahead. A broken one is logged.
    std::optional<nlohmann::json> TakeDocument(const std::filesystem::path& file);
    // "Props/A > Props/B > Props/A" where the template is still being read, else empty.
    std::string CircleTo(std::string_view asked) const;
};

}

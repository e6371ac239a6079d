#include "engine/core/assets.h"

#include "engine/core/asset_store.h"
#include "engine/core/field_types.h"
#include "engine/core/json_nesting.h"
#include "engine/core/log.h"
#include "engine/core/object_builder.h"
#include "engine/core/scene.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace engine
{

SCENE_FIELDS(TextAsset)

AssetStore& AssetStore::Get()
{
    static AssetStore store;
    return store;
}

std::string AssetStore::CleanPath(std::string_view path)
{
    std::string clean(path);
    std::ranges::replace(clean, '\\', '/');
    while (clean.starts_with('/')) clean.erase(0, 1);
    for (auto& part : std::filesystem::path(clean))
        if (part == "..") return "";
    return clean;
}

std::filesystem::path AssetStore::SceneFile(std::string_view name)
{
    const std::filesystem::path file = "scenes" / std::filesystem::path(std::string(name) + ".scene.json");
    std::error_code error;
    if (std::filesystem::is_regular_file(resources::AssetFolder() / file, error))
        return resources::AssetFolder() / file;
    const std::lock_guard lock(Get().guard);
    for (const auto& folder : Get().added)
        if (std::filesystem::is_regular_file(folder / file, error)) return folder / file;
    return resources::AssetFolder() / file;
}

namespace
{
std::filesystem::path FileIn(const std::filesystem::path& folder, const std::string& path,
                             const detail::AssetKind& kind)
{
    std::error_code error; // a name may be too long for a file
    for (std::string_view ending : kind.endings)
    {
        auto file = folder / (path + std::string(ending));
        if (std::filesystem::is_regular_file(file, error)) return file;
    }
    return {};
}
}

std::filesystem::path AssetStore::FindFile(const std::string& path, const detail::AssetKind& kind)
{
    if (path.empty()) return {};
    auto file = FileIn(resources::AssetFolder() / "resources", path, kind);
    const std::lock_guard lock(Get().guard);
    for (auto at = Get().added.begin(); file.empty() && at != Get().added.end(); ++at) file = FileIn(*at, path, kind);
    return file;
}

bool AssetStore::IsShipped(const std::filesystem::path& file)
{
    return file.native().starts_with(resources::AssetFolder().native());
}

Json AssetStore::ReadDocument(const std::filesystem::path& file)
{
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error("it can't be opened");
    Json json = Json::parse(stream, nullptr, true, true); // with comments
    if (!IsShipped(file) && !detail::FitsInto(json, detail::JsonLevels)) throw std::runtime_error("it nests too deep");
    return json;
}

std::optional<Json> AssetStore::TakeDocument(const std::filesystem::path& file)
{
    if (auto ahead = documents.extract(file)) return std::move(ahead.mapped());
    try
    {
        return ReadDocument(file);
    }
    catch (const std::exception& error)
    {
        log::Error("{} is broken: {}", file.string(), error.what());
        return std::nullopt;
    }
}

std::string AssetStore::CircleTo(std::string_view asked) const
{
    const auto first = std::ranges::find(openTemplates, CleanPath(asked));
    if (first == openTemplates.end()) return "";
    return fmt::format("{} > {}", fmt::join(first, openTemplates.end(), " > "), *first);
}

const std::filesystem::path& resources::AssetFolder()
{
    auto& folder = AssetStore::Get().folder;
    if (folder.empty())
    {
        // Beside the program or above it, else where the game was started.
        std::error_code error;
        auto at = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
        while (at.has_relative_path() && !std::filesystem::is_directory(at / "assets")) at = at.parent_path();
        folder = std::filesystem::is_directory(at / "assets") ? at / "assets" : "assets";
    }
    return folder;
}

void resources::SetAssetFolder(std::filesystem::path folder)
{
    UnloadAll();
    AssetStore::Get().folder = std::move(folder);
}

void resources::AddFolder(const std::filesystem::path& folder)
{
    const std::lock_guard lock(AssetStore::Get().guard);
    AssetStore::Get().added.push_back(folder);
}

void resources::RemoveFolder(const std::filesystem::path& folder)
{
    const std::lock_guard lock(AssetStore::Get().guard);
    std::erase(AssetStore::Get().added, folder);
    // A broken template is forgotten, and read anew once there is another one.
    std::erase_if(AssetStore::Get().loaded, [](const auto& entry) { return !entry.second; });
}

void resources::UnloadUnused()
{
    // Freeing one may leave another unused.
    auto isUnused = [](auto& entry) {
        return entry.first.first != typeid(DataAsset) && entry.first.first != typeid(Object) && entry.second &&
               !entry.second->IsReferenced();
    };
    while (std::erase_if(AssetStore::Get().loaded, isUnused))
    {
    }
}

void resources::UnloadAll() { AssetStore::Get().loaded.clear(); }

Asset* detail::LoadFileAsset(std::string_view asked, const AssetKind& kind)
{
    std::string path = AssetStore::CleanPath(asked);
    auto& loaded = AssetStore::Get().loaded;
    if (auto found = loaded.find({kind.type, path}); found != loaded.end())
        return static_cast<Asset*>(found->second.get());
    auto file = AssetStore::FindFile(path, kind);
    if (file.empty()) return nullptr;
    try
    {
        std::unique_ptr<Asset> asset = kind.read(file);
        asset->path = path;
        Asset* result = asset.get();
        loaded[{kind.type, path}] = std::move(asset);
        return result;
    }
    catch (const std::exception& error)
    {
        log::Error("{} is broken: {}", file.string(), error.what());
        return nullptr;
    }
}

DataAsset* detail::LoadDataAsset(std::string_view asked)
{
    std::string path = AssetStore::CleanPath(asked);
    auto& loaded = AssetStore::Get().loaded;
    if (auto found = loaded.find({typeid(DataAsset), path}); found != loaded.end())
        return static_cast<DataAsset*>(found->second.get());
    auto file = AssetStore::FindFile(path, AssetKindOf<DataAsset>());
    if (file.empty()) return nullptr;
    const std::optional<Json> json = AssetStore::Get().TakeDocument(file);
    if (!json) return nullptr;
    const std::string type = TypeIn(*json);
    const ClassInfo* info = classes::Find(type);
    std::unique_ptr<Tracked> made = info && info->create ? info->create() : nullptr;
    auto* asset = dynamic_cast<DataAsset*>(made.get());
    if (!asset)
    {
        log::Error("{}: there is no data asset class \"{}\"", file.string(), type);
        return nullptr;
    }
    asset->path = path;
    // Known before its fields are read, so that two assets may refer to each other.
    loaded[{typeid(DataAsset), path}] = std::move(made);
    FieldReader reader(file.string());
    reader.ReadObject(*json, *asset, {"type"});
    reader.BindReferences();
    asset->OnLoaded();
    return asset;
}

Object* detail::LoadTemplate(std::string_view asked)
{
    const std::string path = AssetStore::CleanPath(asked);
    AssetStore& store = AssetStore::Get();
    if (auto found = store.loaded.find({typeid(Object), path}); found != store.loaded.end())
        return static_cast<Object*>(found->second.get());
    auto file = AssetStore::FindFile(path, AssetKindOf<Object>());
    if (file.empty()) return nullptr;
    store.openTemplates.push_back(path);
    auto& tree = store.loaded[{typeid(Object), path}];
    ObjectBuilder::ReadTemplate(file, tree);
    store.openTemplates.pop_back();
    return static_cast<Object*>(tree.get());
}

std::vector<std::string> detail::ListAssets(std::string_view folder, const AssetKind& kind)
{
    std::vector<std::string> paths;
    auto base = resources::AssetFolder() / "resources";
    std::error_code error;
    for (auto& entry : std::filesystem::recursive_directory_iterator(base / AssetStore::CleanPath(folder), error))
    {
        std::string path = entry.path().lexically_relative(base).generic_string();
        for (std::string_view ending : kind.endings)
            if (entry.is_regular_file() && path.ends_with(ending))
            {
                paths.push_back(path.substr(0, path.size() - ending.size()));
                break;
            }
    }
    std::ranges::sort(paths);
    return paths;
}

std::unique_ptr<TextAsset> TextAsset::Read(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    auto asset = std::make_unique<TextAsset>();
    asset->text.assign(std::istreambuf_iterator<char>(stream), {});
    return asset;
}

// Only a plain path below the folder is the name of a scene, so that each has one name and none leads out.
bool scenes::Exists(std::string_view name)
{
    std::error_code error;
    return !name.empty() && AssetStore::CleanPath(name) == name &&
           std::filesystem::is_regular_file(AssetStore::SceneFile(name), error);
}

std::vector<std::string> scenes::Names()
{
    constexpr std::string_view Ending = ".scene.json";
    std::vector<std::string> names;
    std::error_code error;
    for (auto& entry : std::filesystem::directory_iterator(resources::AssetFolder() / "scenes", error))
        if (std::string file = entry.path().filename().string(); file.ends_with(Ending))
            names.push_back(file.substr(0, file.size() - Ending.size()));
    std::ranges::sort(names);
    return names;
}

}

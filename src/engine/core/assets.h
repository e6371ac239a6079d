// Packaged resources: what the game loads by path, without an ending, from assets/resources.
//
//     auto* table  = resources::Load<PriceTable>("Garage/Prices");       // Garage/Prices.asset.json
//     auto* dialog = resources::Load<Object>("Dialog/GeneralMessage");   // a template: Dialog/GeneralMessage.template.json
//     auto* text   = resources::Load<TextAsset>("Localisation");         // .txt, .csv or .json
//
// One path can hold several kinds. Loading a thing again gives the same object, with all that was changed in it.
#pragma once

#include "engine/core/class_info.h"
#include "engine/core/ref.h"

#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class Object;

class Asset : public Tracked
{
public:
    std::string path; // as it was asked for; empty for one made by code
};

// Data that authors write as fields: {"type": "PriceTable", ...}. Derive, write SCENE_CLASS(Name), list SCENE_FIELDS.
class DataAsset : public Asset
{
public:
    // All fields are set.
    virtual void OnLoaded() {}
};

class TextAsset final : public Asset
{
    SCENE_CLASS(TextAsset)

public:
    std::string text;

    static constexpr std::string_view Endings[] = {".txt", ".csv", ".json"};
    static std::unique_ptr<TextAsset> Read(const std::filesystem::path& file);
};

// A kind of asset that a file holds: textures, sounds, models. Read throws with a clear text when the file is broken.
// With a Placeholder(), that is seen where authored data names one that is not there.
template <class T>
concept FileAsset = requires(const std::filesystem::path& file)
{
    {
        T::Read(file)
        } -> std::convertible_to<std::unique_ptr<T>>;
    T::Endings[0];
};

namespace resources
{

// The folder with scenes/, resources/ and settings/.
const std::filesystem::path& AssetFolder();
void SetAssetFolder(std::filesystem::path folder);

// Resources that have come later. They are loaded like the others, but neither listed nor taken in place of one that the game
// has.
void AddFolder(const std::filesystem::path& folder);
void RemoveFolder(const std::filesystem::path& folder); // what was loaded from there stays

// None where there is no such resource; that is not worth a log line, a broken one is.
template <class T>
T* Load(std::string_view path);
// The paths of all resources of the kind below a folder, sorted.
template <class T>
std::vector<std::string> List(std::string_view folder);
// Reads these templates, with their models and pictures, on other threads, so that they come at once when they are asked for.
void LoadAhead(const std::vector<std::string>& templates);

// Frees textures, sounds, models and texts that nothing refers to. Data assets and templates stay.
void UnloadUnused();
void UnloadAll();

}

// ------------------------------------------------------------------------------------------------------------------

namespace detail
{
// What stands in the files of a class, by their endings. Data assets and templates are read as JSON.
struct AssetKind
{
    std::type_index type;
    std::span<const std::string_view> endings;
    std::unique_ptr<Asset> (*read)(const std::filesystem::path& file);
};
inline constexpr std::string_view DataEndings[] = {".asset.json"}, TemplateEndings[] = {".template.json"};

template <class T>
const AssetKind& AssetKindOf()
{
    static const AssetKind kind = [] {
        if constexpr (FileAsset<T>)
            return AssetKind{typeid(T), T::Endings,
                             [](const std::filesystem::path& file) -> std::unique_ptr<Asset> { return T::Read(file); }};
        else if constexpr (std::is_same_v<T, Object>)
            return AssetKind{typeid(T), TemplateEndings, nullptr};
        else
            return AssetKind{typeid(DataAsset), DataEndings, nullptr};
    }();
    return kind;
}

Asset* LoadFileAsset(std::string_view path, const AssetKind& kind);
DataAsset* LoadDataAsset(std::string_view path);
Object* LoadTemplate(std::string_view path);
std::vector<std::string> ListAssets(std::string_view folder, const AssetKind& kind);
}

template <class T>
T* resources::Load(std::string_view path)
{
    if constexpr (std::is_same_v<T, Object>)
        return detail::LoadTemplate(path);
    else if constexpr (FileAsset<T>)
        return static_cast<T*>(detail::LoadFileAsset(path, detail::AssetKindOf<T>()));
    else
        return dynamic_cast<T*>(detail::LoadDataAsset(path));
}

template <class T>
std::vector<std::string> resources::List(std::string_view folder)
{
    return detail::ListAssets(folder, detail::AssetKindOf<T>());
}

}

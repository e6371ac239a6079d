#include "engine/core/scene_files.h"

#include "engine/core/field_types.h"
#include "engine/core/workers.h"
#include <nlohmann/json.hpp>

namespace engine
{

SceneFiles::SceneFiles(const std::vector<std::filesystem::path>& trees, std::shared_ptr<SceneFiles> readBefore)
    : before(std::move(readBefore))
{
    if (before)
        known = before->known;
    else
    {
        known = std::make_shared<std::set<AssetStore::Key>>();
        for (auto& [key, asset] : AssetStore::Get().loaded) known->insert(key);
    }
    reading = std::async(std::launch::async, [this, trees, after = before ? before->reading : reading] {
        if (after.valid()) after.wait();
        Read(trees);
    });
}

SceneFiles::~SceneFiles()
{
    Stop();
    reading.wait();
}

float SceneFiles::Progress() const
{
    return AreRead() ? 1 : count == 0 ? 0 : static_cast<float>(done) / static_cast<float>(count);
}

bool SceneFiles::AreRead(std::chrono::seconds patience) const
{
    return reading.wait_for(patience) == std::future_status::ready;
}

void SceneFiles::Read(const std::vector<std::filesystem::path>& trees)
{
    for (const auto& tree : trees)
        if (const Json* objects = ReadDocument(tree)) LookInto(*objects);
    count = files.size();
    constexpr int Others = 2; // the game goes on meanwhile
    std::vector<std::future<void>> helpers;
    for (int i = 0; i < Others; ++i)
        helpers.push_back(std::async(std::launch::async, &SceneFiles::ReadModelsAndPictures, this));
    ReadModelsAndPictures();
}

void SceneFiles::ReadModelsAndPictures()
{
    for (size_t next; !stop && (next = begun++) < files.size(); ++done)
    {
        File& file = files[next];
        try
        {
            file.asset = file.kind->read(file.path);
        }
        catch (const std::exception&)
        {
        }
    }
}

const nlohmann::json* SceneFiles::ReadDocument(const std::filesystem::path& path)
{
    try
    {
        return &documents.emplace(path, AssetStore::ReadDocument(path)).first->second;
    }
    catch (const std::exception&)
    {
        return nullptr;
    }
}

// Objects, components and embedded objects alike: only fields whose type is a kind of file name files.
void SceneFiles::LookInto(const Json& json)
{
    constexpr std::string_view Template = "template:";
    if (stop) return;
    if (json.is_array())
        for (const Json& one : json) LookInto(one);
    else if (json.is_string() && json.get_ref<const std::string&>().starts_with(Template))
        Find(json.get_ref<const std::string&>().substr(Template.size()), detail::AssetKindOf<Object>());
    if (!json.is_object()) return;
    const ClassInfo* owner = classes::Find(detail::TypeIn(json));
    for (auto& [key, value] : json.items())
    {
        const ClassInfo* info = owner;
        std::string_view name = key;
        if (const size_t dot = name.rfind('.'); dot != std::string::npos) // "Child/Light.cookie" of a "set"
        {
            const size_t slash = name.rfind('/', dot) + 1;
            info = classes::Find(name.substr(slash, dot - slash));
            name.remove_prefix(dot + 1);
        }
        const Field* field = info ? info->FindField(name) : nullptr;
        if (!owner && key == "template")
            Find(value, detail::AssetKindOf<Object>());
        else if (field && field->type->files)
            Find(value, *field->type->files);
        else
            LookInto(value);
    }
}

void SceneFiles::Find(const Json& paths, const detail::AssetKind& kind)
{
    if (!paths.is_string())
    {
        for (const Json& one : paths)
            if (paths.is_structured()) Find(one, kind);
        return;
    }
    AssetStore::Key key{kind.type, AssetStore::CleanPath(paths.get_ref<const std::string&>())};
    if (!known->insert(key).second) return;
    const auto path = AssetStore::FindFile(key.second, kind);
    if (path.empty()) return;
    if (kind.read)
        files.push_back({std::move(key), &kind, path, nullptr});
    else if (const Json* document = ReadDocument(path))
        LookInto(*document);
}

void SceneFiles::Keep()
{
    Wait();
    if (const auto first = std::exchange(before, nullptr)) first->Keep();
    AssetStore& store = AssetStore::Get();
    store.documents.merge(documents);
    for (File& file : files)
    {
        if (!file.asset) continue;
        file.asset->path = file.key.second;
        store.loaded.try_emplace(file.key, std::move(file.asset));
        file.asset.reset(); // somebody else has loaded it meanwhile
    }
    FreeInBackground(std::move(files));
    FreeInBackground(std::move(known));
}

void resources::LoadAhead(const std::vector<std::string>& templates)
{
    std::vector<std::filesystem::path> paths;
    const auto& kind = detail::AssetKindOf<Object>();
    for (const std::string& one : templates)
        if (!AssetStore::Get().loaded.contains({kind.type, AssetStore::CleanPath(one)}))
            paths.push_back(AssetStore::FindFile(AssetStore::CleanPath(one), kind));
    if (paths.empty()) return;
    const auto files = std::make_shared<SceneFiles>(paths);
    detail::AddJob(
        {[files](std::chrono::seconds patience) { return files->AreRead(patience); }, [files] { files->Keep(); }});
}

}

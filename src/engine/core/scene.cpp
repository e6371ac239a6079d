#include "engine/core/scene.h"

#include "engine/core/log.h"
#include "engine/core/object_builder.h"
#include "engine/core/runtime_access.h"
#include "engine/core/scene_files.h"
#include "engine/core/scene_requests.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/core/workers.h"

#include <algorithm>
#include <future>

namespace engine
{

std::unique_ptr<Scene> scenes::Read(std::string_view name)
{
    auto scene = std::make_unique<Scene>(std::string(name));
    return ObjectBuilder::ReadScene(*scene) ? std::move(scene) : nullptr;
}

bool Runtime::IsReady(const SceneLoad& load) const
{
    if (load.inBackground && clock.frame == lastArrival + 1) return false; // in which the one before starts
    if (load.files && time::IsManual()) load.files->Wait();
    return load.allowed && (!load.files || load.files->AreRead());
}

void Runtime::RunSceneChanges()
{
    // What the hooks ask for meanwhile has to wait, and so has all that stands behind a load that is held back.
    for (size_t count = requests.size(); count > 0; --count)
    {
        if (const auto load = requests.front().load)
        {
            if (!load->read && !IsReady(*load)) return;
            if (!load->read) ReadNow(*load);
            if (load->ready.valid() && load->ready.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
                return;
        }
        const Request request = std::move(requests.front());
        requests.pop_front();
        if (request.load)
        {
            LoadNow(*request.load);
            if (request.load->failed) return GiveUpWhatGoesWith(*request.load);
            if (request.load->inBackground) return void(lastArrival = clock.frame);
        }
        else if (Scene* scene = scenes::Find(request.unload); !scene || loaded.size() == 1)
            log::Warning("scene \"{}\" can't be unloaded: {}", request.unload,
                         scene ? "it is the only one" : "it is not loaded");
        else
            UnloadNow(*scene);
    }
}

// The parts of a level that can't come must not stand in the menu.
void Runtime::GiveUpWhatGoesWith(const SceneLoad& failed)
{
    if (!failed.single) return;
    const auto next = std::ranges::find_if(requests, [](const Request& r) { return r.load && r.load->single; });
    requests.erase(
        std::remove_if(requests.begin(), next, [](const Request& r) { return r.load && (r.load->failed = true); }),
        next);
}

void Runtime::RunFirstCalls()
{
    for (auto call : detail::FirstCalls())
    {
        try
        {
            call();
        }
        catch (const std::exception& error)
        {
            ReportException(nullptr, "a call before the first scene", error.what());
        }
    }
}

// The whole tree is built before anything old goes, so that a broken file leaves the game as it was.
void Runtime::ReadNow(SceneLoad& load)
{
    if (load.files) load.files->Keep();
    load.read = std::make_shared<Scene>(load.scene);
    load.failed = !ObjectBuilder::ReadScene(*load.read);
    std::vector<std::function<void()>> work;
    if (load.inBackground && !time::IsManual())
        for (const Object* root : load.read->roots)
            for (Component* component : root->GetAllInChildren<Component>())
                if (auto own = component->GetReady()) work.push_back(std::move(own));
    if (!work.empty())
        load.ready = std::async(std::launch::async, [work] {
            for (const auto& own : work) own();
        });
    load.files.reset();
    const bool isLast = std::ranges::none_of(requests, [](const Request& r) { return r.load && r.load->files; });
    if (isLast)
        FreeInBackground(std::exchange(AssetStore::Get().documents, {})); // some were read ahead for all of them
}

void Runtime::LoadNow(SceneLoad& load)
{
    if (load.failed) return;
    try
    {
        if (load.ready.valid()) load.ready.get();
    }
    catch (const std::exception& error)
    {
        ReportException(nullptr, "what " + load.scene + " got ready", error.what());
    }
    const std::vector<Object*> roots = std::exchange(load.read->roots, {});
    if (load.single)
    {
        while (!loaded.empty()) UnloadNow(*loaded.back());
        clock.sceneLoaded = clock.now;
    }
    Scene& scene = *loaded.emplace_back(std::make_unique<Scene>(load.scene));
    loadedList.push_back(&scene);
    if (load.single) active = &scene;
    for (Object* root : roots) root->Attach(nullptr, &scene);
    isArriving = true;
    for (Object* root : roots) root->UpdateActive(); // wherever the hooks of those before have put it
    isArriving = false;
    load.done = true;
    for (System* system : systemOrder) system->OnSceneChange();
    sceneLoaded(scene);
}

void Runtime::UnloadNow(Scene& scene)
{
    while (!scene.roots.empty()) // destruction hooks may create more
    {
        for (Object* root : std::vector<Object*>(scene.roots))
            if (root->scene == &scene && !root->parent) EndTree(*root);
        TakeOutEnded();
        for (Object* object : std::exchange(endedObjects, {}))
        {
            ForgetTree(*object);
            leftovers.push_back(object);
        }
    }
    std::erase(loadedList, &scene);
    if (active == &scene) active = loadedList.empty() ? kept.get() : loadedList.front();
    std::erase_if(loaded, [&](auto& one) { return one.get() == &scene; });
    for (System* system : systemOrder) system->OnSceneChange();
}

namespace
{
class ReadingAhead final : public System
{
public:
    std::vector<std::string> names;
    std::shared_ptr<SceneFiles> files; // none once they were taken
};
ENGINE_SYSTEM(ReadingAhead, 0)

ReadingAhead& Ahead() { return Runtime::Get().GetSystem<ReadingAhead>(); }
}

void scenes::ReadAhead(const std::vector<std::string>& names)
{
    if (IsReadAhead() && Ahead().names == names) return;
    ForgetAhead();
    std::vector<std::filesystem::path> trees;
    for (const std::string& name : names) trees.push_back(AssetStore::SceneFile(name));
    Ahead().names = names;
    Ahead().files = std::make_shared<SceneFiles>(trees);
}

bool scenes::IsReadAhead() { return Ahead().files != nullptr; }

namespace
{
// A large file may be under way: no frame waits for its end.
void LetGo(std::shared_ptr<SceneFiles> files)
{
    if (!files) return;
    files->Stop();
    detail::AddJob({[files](std::chrono::seconds patience) { return files->AreRead(patience); }, [] {}});
}
}

void scenes::ForgetAhead() { LetGo(std::exchange(Ahead().files, nullptr)); }

float SceneLoad::Progress() const { return done ? 1 : files ? 0.9f * files->Progress() : 0.9f; }

Until SceneLoad::Ended() const
{
    return Until([load = shared_from_this()] { return load->HasEnded(); });
}

namespace
{
std::shared_ptr<SceneLoad> Ask(std::string_view name, bool single, bool inBackground,
                               const std::vector<std::string>& brings = {})
{
    auto load = std::make_shared<SceneLoad>();
    load->scene = name;
    load->single = single;
    load->inBackground = inBackground;
    load->failed = !scenes::Exists(name);
    auto& requests = RuntimeAccess::Requests();
    if (load->failed)
    {
        if (!name.empty() && AssetStore::CleanPath(name).empty())
            log::Error("the scene name \"{}\" leads out of the folder of the scenes", name);
        else
            log::Error("there is no scene \"{}\"{}", name, text::DidYouMean(text::Nearest(name, scenes::Names())));
        return load;
    }
    if (single) // what it would replace at once need not come
        std::erase_if(requests, [](auto& request) {
            SceneLoad* other = request.load.get();
            if (!other || !other->inBackground) return false;
            LetGo(other->files);
            return other->calledOff = true;
        });
    if (inBackground)
    {
        const auto last =
            std::ranges::find_if(requests.rbegin(), requests.rend(), [](auto& r) { return r.load && r.load->files; });
        std::vector<std::filesystem::path> all{AssetStore::SceneFile(load->scene)};
        for (const std::string& brought : brings) all.push_back(AssetStore::SceneFile(brought));
        load->files = std::make_shared<SceneFiles>(all, last == requests.rend() ? std::exchange(Ahead().files, nullptr)
                                                                                : last->load->files);
    }
    requests.push_back({load, ""});
    return load;
}
}

std::shared_ptr<SceneLoad> scenes::Load(std::string_view name)
{
    auto& requests = RuntimeAccess::Requests();
    for (auto it = requests.rbegin(); it != requests.rend(); ++it)
        if (it->load && it->load->single)
        {
            if (it->load->scene == name && !it->load->inBackground) return it->load;
            break;
        }
    return Ask(name, true, false);
}

std::shared_ptr<SceneLoad> scenes::Add(std::string_view name) { return Ask(name, false, false); }

SceneLoads scenes::LoadInBackground(const std::vector<std::string>& names, const std::vector<std::string>& brings)
{
    SceneLoads loads;
    for (const std::string& name : names)
    {
        if (loads.empty() || !loads[0]->failed)
            loads.push_back(
                Ask(name, loads.empty(), true, &name == &names.back() ? brings : std::vector<std::string>()));
        else
            loads.emplace_back(std::make_shared<SceneLoad>(*loads[0]))->scene = name;
    }
    return loads;
}

SceneLoads scenes::AddInBackground(const std::vector<std::string>& names)
{
    SceneLoads loads;
    for (const std::string& name : names) loads.push_back(Ask(name, false, true));
    return loads;
}

void scenes::Unload(std::string_view name) { RuntimeAccess::Requests().push_back({nullptr, std::string(name)}); }

const std::vector<Scene*>& scenes::All() { return RuntimeAccess::Loaded(); }

Scene* scenes::Find(std::string_view name)
{
    for (Scene* scene : All())
        if (scene->name == name) return scene;
    return nullptr;
}

Scene* scenes::Active() { return RuntimeAccess::Active(); }

void scenes::SetActive(std::string_view name)
{
    if (Scene* scene = Find(name))
        RuntimeAccess::Active() = scene;
    else
        log::Error("scene \"{}\" can't become the active one: it is not loaded", name);
}

bool scenes::IsChangeDue()
{
    return std::ranges::any_of(RuntimeAccess::Requests(), [](const auto& request) {
        return request.load && request.load->single && !request.load->inBackground;
    });
}

std::string_view scenes::Next()
{
    for (const auto& request : RuntimeAccess::Requests())
        if (request.load && request.load->single) return request.load->scene;
    return {};
}

bool scenes::AreComing()
{
    return std::ranges::any_of(RuntimeAccess::Requests(), [](const auto& request) { return request.load != nullptr; });
}

bool scenes::IsArriving() { return RuntimeAccess::IsArriving(); }

Event<Scene&>& scenes::Loaded() { return Runtime::Get().sceneLoaded; }

void KeepAcrossScenes(Object& object) { object.MoveToScene(RuntimeAccess::Kept()); }

std::vector<Object*> AllRoots()
{
    std::vector<Object*> all;
    for (Scene* scene : scenes::All()) all.insert(all.end(), scene->Roots().begin(), scene->Roots().end());
    const auto& kept = RuntimeAccess::Kept().Roots();
    all.insert(all.end(), kept.begin(), kept.end());
    return all;
}

namespace
{
template <class Test>
Object* FindActive(const Object& object, const Test& test)
{
    if (!object.IsSwitchedOn() || object.HasEnded()) return nullptr;
    if (test(object)) return const_cast<Object*>(&object);
    for (Object* child : object.Children())
        if (Object* found = FindActive(*child, test)) return found;
    return nullptr;
}
}

Object* FindObject(std::string_view nameOrPath)
{
    bool isPath = nameOrPath.find('/') != std::string_view::npos;
    std::string_view top = nameOrPath.substr(nameOrPath.starts_with('/') ? 1 : 0);
    std::string_view rest = top.substr(std::min(top.find('/'), top.size()));
    top = top.substr(0, top.size() - rest.size());
    for (Object* root : AllRoots())
    {
        Object* found = nullptr;
        if (!isPath)
            found = FindActive(*root, [&](const Object& o) { return o.name == nameOrPath; });
        else if (root->name == top)
            found = root->Find(rest.empty() ? "." : rest.substr(1));
        if (found) return found;
    }
    return nullptr;
}

Object* FindObjectWithTag(std::string_view tag)
{
    for (Object* root : AllRoots())
        if (Object* found = FindActive(*root, [&](const Object& o) { return o.tag == tag; })) return found;
    return nullptr;
}

Object& CreateObject(std::string name, Object* parent)
{
    return ObjectBuilder::Place(std::make_unique<Object>(), std::move(name), parent);
}

}

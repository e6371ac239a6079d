#include "engine/core/scene.h"

#include "engine/core/log.h"
#include "engine/core/object_builder.h"
#include "engine/core/runtime_access.h"

#include <algorithm>

namespace engine
{

Scene::~Scene()
{
    for (Object* root : roots) delete root;
}

void Runtime::RunSceneChanges()
{
    // What the hooks ask for meanwhile has to wait, and so has all that stands behind a load that is held back.
    for (size_t count = requests.size(); count > 0; --count)
    {
        if (requests.front().load && !requests.front().load->allowed) return;
        const Request request = std::move(requests.front());
        requests.pop_front();
        if (request.load)
            LoadNow(*request.load);
        else if (Scene* scene = scenes::Find(request.unload); !scene || loaded.size() == 1)
            log::Warning("scene \"{}\" can't be unloaded: {}", request.unload,
                         scene ? "it is the only one" : "it is not loaded");
        else
            UnloadNow(*scene);
    }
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

void Runtime::LoadNow(SceneLoad& load)
{
    if (!std::exchange(begun, true)) RunFirstCalls();

    // The whole tree is built before anything old goes, so that a broken file leaves the game as it was.
    std::vector<Object*> roots;
    load.failed = !ObjectBuilder::ReadScene(load.scene, roots);
    if (load.failed) return;
    if (load.single)
    {
        while (!loaded.empty()) UnloadNow(*loaded.back());
        clock.sceneLoaded = clock.now;
    }
    Scene& scene = *loaded.emplace_back(std::make_unique<Scene>(load.scene));
    loadedList.push_back(&scene);
    if (load.single) active = &scene;
    for (Object* root : roots) root->Attach(nullptr, &scene);
    for (Object* root : roots) root->UpdateActive(); // wherever the hooks of those before have put it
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
        DeleteEnded();
    }
    std::erase(loadedList, &scene);
    if (active == &scene) active = loadedList.empty() ? kept.get() : loadedList.front();
    std::erase_if(loaded, [&](auto& one) { return one.get() == &scene; });
    for (System* system : systemOrder) system->OnSceneChange();
}

std::shared_ptr<SceneLoad> scenes::Load(std::string_view name)
{
    auto& requests = RuntimeAccess::Requests();
    for (auto it = requests.rbegin(); it != requests.rend(); ++it)
        if (it->load && it->load->single)
        {
            if (it->load->scene == name) return it->load;
            break;
        }
    auto load = Add(name);
    load->single = true;
    return load;
}

std::shared_ptr<SceneLoad> scenes::Add(std::string_view name)
{
    auto load = std::make_shared<SceneLoad>();
    load->scene = name;
    load->single = false;
    if (Exists(name))
        RuntimeAccess::Requests().push_back({load, ""});
    else
    {
        log::Error("there is no scene \"{}\"", name);
        load->failed = true;
    }
    return load;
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
    if (!object.IsActive()) return nullptr;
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

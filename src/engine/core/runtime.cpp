#include "engine/core/runtime.h"

#include "engine/core/log.h"
#include "engine/core/object_builder.h"
#include "engine/core/time.h"

#include <algorithm>

namespace engine
{

namespace
{
Runtime* current = nullptr;
}

// Lets the free functions of time.h, scene.h and object.h reach the running game.
struct RuntimeAccess
{
    static bool Exists() { return current != nullptr; }
    static Runtime::Clock& Clock() { return current->clock; }
    static std::vector<Ref<Tracked>>& ToDestroy() { return current->toDestroy; }
    static std::deque<Runtime::Request>& Requests() { return current->requests; }
    static const std::vector<Scene*>& Loaded() { return current->loadedList; }
    static Scene*& Active() { return current->active; }
    static Scene& Kept() { return *current->kept; }
};

std::vector<detail::SystemEntry>& detail::SystemEntries()
{
    static std::vector<SystemEntry> entries;
    return entries;
}

std::vector<void (*)()>& detail::FirstCalls()
{
    static std::vector<void (*)()> calls;
    return calls;
}

void ReportException(const Object* object, std::string_view where, const char* what)
{
    log::Error("{}: {} failed: {}", object ? object->Path() : "(no object)", where, what);
}

Runtime::Runtime()
{
    if (current) throw std::logic_error("only one game can run at a time");
    current = this;
    kept = std::make_unique<Scene>("(kept)");
    loaded.push_back(std::make_unique<Scene>(""));
    active = loaded[0].get();
    loadedList = {active};
    auto entries = detail::SystemEntries();
    std::ranges::stable_sort(entries, {}, &detail::SystemEntry::place);
    for (auto& entry : entries)
    {
        auto& system = systems[entry.type] = entry.create();
        systemOrder.push_back(system.get());
    }
}

Runtime::~Runtime()
{
    while (!loaded.empty()) UnloadNow(*loaded.back());
    while (!kept->roots.empty()) EndTree(*kept->roots.back()), DeleteEnded();
    for (auto it = systemOrder.rbegin(); it != systemOrder.rend(); ++it)
        std::erase_if(systems, [&](auto& entry) { return entry.second.get() == *it; });
    current = nullptr;
}

Runtime& Runtime::Get() { return *current; }
bool Runtime::Exists() { return current != nullptr; }

// ---- the frame

void Runtime::Frame(float seconds)
{
    seconds = Clamp(seconds, 0.0f, time::LongestFrame);
    ++clock.frame;
    clock.realDelta = seconds;
    clock.realNow += seconds;
    clock.delta = seconds * clock.scale;
    clock.now += clock.delta;

    RunStarts(); // no finger reaches what has not started
    for (System* system : systemOrder) system->OnInput();
    RunStarts();
    for (System* system : systemOrder) system->OnVisibility();
    RunFixedSteps(clock.delta);
    for (System* system : systemOrder) system->OnFrameHooks();
    RunStarts();
    RunHook<&Component::OnFrame>(Hook::OnFrame);
    scheduler.RunDue();
    RunStarts();
    RunHook<&Component::OnLateFrame>(Hook::OnLateFrame);
    for (System* system : systemOrder) system->OnFrameDone();
    for (System* system : systemOrder) system->OnDraw();
    for (System* system : systemOrder) system->OnDrawn();
    scheduler.RunWaiting(RunningRoutine::Waits::FrameEnd);
    RunDestructions();
    RunSceneChanges();
}

void Runtime::RunStarts()
{
    for (size_t i = 0; i < toStart.size(); ++i) // a start may create more
    {
        Component& component = *toStart[i];
        if (component.started || !component.running) continue;
        component.started = true;
        try
        {
            component.OnStart();
        }
        catch (const std::exception& error)
        {
            ReportException(&component.Owner(), component.Class().name + ".OnStart", error.what());
        }
    }
    toStart.clear();
}

template <void (Component::*Call)()>
void Runtime::RunHook(Hook hook)
{
    auto& list = hooked[static_cast<int>(hook)];
    for (size_t i = 0, end = list.size(); i < end; ++i)
    {
        Component& component = *list[i];
        if (!component.running || !component.started) continue;
        try
        {
            (component.*Call)();
        }
        catch (const std::exception& error)
        {
            ReportException(&component.Owner(), component.Class().name, error.what());
        }
    }
}

void Runtime::RunFixedSteps(float seconds)
{
    clock.untilStep += seconds;
    const float frameDelta = clock.delta;
    // The scale may change in a step, and with it the length of the next.
    while (clock.scale > 0 && clock.untilStep >= time::FixedStep())
    {
        const float step = time::FixedStep();
        clock.untilStep -= step;
        clock.delta = step;
        RunHook<&Component::OnFixedStep>(Hook::OnFixedStep);
        for (System* system : systemOrder) system->OnPhysics(step);
        scheduler.RunWaiting(RunningRoutine::Waits::FixedStep);
    }
    clock.delta = frameDelta;
}

void Runtime::Register(Component& component)
{
    for (HookSet hooks = component.Class().hooks; hooks; hooks &= hooks - 1)
        hooked[std::countr_zero(hooks)].push_back(&component);
}

void Runtime::SetPaused(bool paused)
{
    ForEach(Hook::OnPause, [&](Component& c) { c.OnPause(paused); });
    for (System* system : systemOrder) system->OnPause(paused);
}

void Runtime::SetFocused(bool focused)
{
    ForEach(Hook::OnFocus, [&](Component& c) { c.OnFocus(focused); });
}

void Runtime::Quit()
{
    if (std::exchange(quit, true)) return;
    ForEach(Hook::OnQuit, [](Component& c) { c.OnQuit(); });
}

// ---- destruction

// Runs the last hooks of a tree and takes it out of its place; DeleteEnded frees it.
void Runtime::EndTree(Object& object)
{
    if (object.ended) return; // asked for twice, or gone with a parent
    FinishTree(object);
    object.Detach();
    endedObjects.push_back(&object);
}

void Runtime::FinishTree(Object& object)
{
    object.ended = true;
    for (size_t i = 0; i < object.components.size(); ++i) object.components[i]->Finish();
    auto next = [&] { return std::ranges::find(object.children, false, &Object::ended); };
    for (auto child = next(); child != object.children.end(); child = next()) // hooks may change the list
        FinishTree(**child);
    object.active = false;
}

void Runtime::RunDestructions()
{
    while (!toDestroy.empty()) // a destruction hook may ask for more
    {
        for (auto& target : std::exchange(toDestroy, {}))
        {
            if (auto* object = dynamic_cast<Object*>(target.Get()))
                EndTree(*object);
            else if (auto* component = dynamic_cast<Component*>(target.Get()); component && !component->ended)
            {
                component->Finish();
                endedComponents.push_back(component);
            }
        }
        DeleteEnded();
    }
}

void Runtime::DeleteEnded()
{
    if (endedObjects.empty() && endedComponents.empty()) return;
    auto ended = [](Component* c) { return c->ended; };
    for (auto& list : hooked) std::erase_if(list, ended);
    std::erase_if(toStart, ended);
    for (Component* component : std::exchange(endedComponents, {}))
        std::erase_if(component->owner->components, [&](auto& c) { return c.get() == component; });
    for (Object* object : std::exchange(endedObjects, {})) delete object;
}

void Destroy(Object* object)
{
    if (!object) return;
    if (!object->Scene()) return log::Error("{} is a template and can't be destroyed", object->Path());
    object->dying = true;
    RuntimeAccess::ToDestroy().push_back(Ref<Tracked>(object));
}

void Destroy(Component* component)
{
    if (!component) return;
    component->dying = true;
    RuntimeAccess::ToDestroy().push_back(Ref<Tracked>(component));
}

void DestroyLater(Object* object, float seconds)
{
    Runtime::Get().scheduler.Run([target = Ref<Object>(object)] { Destroy(target.Get()); }, seconds);
}

// ---- scenes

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

bool Runtime::LoadNow(SceneLoad& load)
{
    if (!std::exchange(begun, true)) RunFirstCalls();

    // The whole tree is built before anything old goes, so that a broken file leaves the game as it was.
    std::vector<Object*> roots;
    if (!ObjectBuilder::ReadScene(load.scene, roots))
    {
        load.failed = true;
        return false;
    }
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
    return true;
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
    auto found = std::ranges::find_if(loaded, [&](auto& s) { return s.get() == &scene; });
    std::unique_ptr<Scene> gone = std::move(*found);
    loaded.erase(found);
    for (System* system : systemOrder) system->OnSceneChange();
    sceneUnloaded(*gone);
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
Event<Scene&>& scenes::Unloaded() { return Runtime::Get().sceneUnloaded; }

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

// ---- time

double time::Now() { return RuntimeAccess::Clock().now; }
float time::Delta() { return RuntimeAccess::Clock().delta; }
float time::SinceSceneLoad()
{
    auto& clock = RuntimeAccess::Clock();
    return static_cast<float>(clock.now - clock.sceneLoaded);
}
double time::RealNow() { return RuntimeAccess::Clock().realNow; }
float time::RealDelta() { return RuntimeAccess::Clock().realDelta; }
uint64_t time::FrameCount() { return RuntimeAccess::Clock().frame; }
float time::Scale() { return RuntimeAccess::Clock().scale; }
void time::SetScale(float scale) { RuntimeAccess::Clock().scale = std::max(0.0f, scale); }
float time::FixedStep()
{
    float scale = Scale();
    return scale > 0 && scale < 1 ? PhysicsStep * scale : PhysicsStep;
}
float time::SinceStep() { return Clamp01(RuntimeAccess::Clock().untilStep / FixedStep()); }

bool time::IsManual() { return RuntimeAccess::Clock().manual; }
void time::SetManual(bool manual) { RuntimeAccess::Clock().manual = manual; }

// A set date goes on with the game's real time, so that a manual clock moves it too.
std::chrono::system_clock::time_point time::Date()
{
    if (!RuntimeAccess::Exists() || !RuntimeAccess::Clock().date) return std::chrono::system_clock::now();
    auto& clock = RuntimeAccess::Clock();
    return *clock.date + std::chrono::duration_cast<std::chrono::system_clock::duration>(
                             std::chrono::duration<double>(clock.realNow - clock.dateSetAt));
}

void time::SetDate(std::chrono::system_clock::time_point date)
{
    RuntimeAccess::Clock().date = date;
    RuntimeAccess::Clock().dateSetAt = RealNow();
}

}

// The running game: owns the scenes, the clocks, the waiting work and the subsystems, and steps them frame by frame.
//
// A frame: starts -> input -> visibility notices -> fixed steps as due (hooks, physics, contacts) -> frame hooks -> delayed
// calls and routines that are due -> late hooks -> drawing -> end-of-frame waits -> destructions -> scene changes.
#pragma once

#include "engine/core/component.h"
#include "engine/core/scene.h"
#include "engine/core/scheduler.h"

#include <array>
#include <chrono>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace engine
{

// A subsystem of the engine that takes part in every frame: physics, interface, sound. Register it with
// ENGINE_SYSTEM(Name, place) in its source file; each Runtime makes its own, in the order of their places.
class System
{
public:
    virtual ~System() = default;
    virtual void OnInput() {}        // before all but the starts
    virtual void OnVisibility() {}   // before physics
    virtual void OnPhysics(float) {} // after the fixed-step hooks; the length of the step
    virtual void OnFrameHooks() {}   // before those of the components
    virtual void OnFrameDone() {}    // after the late hooks, before drawing
    virtual void OnDraw() {}
    virtual void OnDrawn() {}
    virtual void OnSceneChange() {} // a scene has come or gone
    virtual void OnPause(bool) {}   // after the components
};

class Runtime
{
public:
    Runtime();
    ~Runtime();
    Runtime(const Runtime&) = delete;
    Runtime& operator=(const Runtime&) = delete;

    static Runtime& Get();
    static bool Exists();

    // One frame that lasted so many real seconds.
    void Frame(float seconds);
    void SetPaused(bool paused); // tells every component; an app in the background gets no frames
    void SetFocused(bool focused);
    // Ends the game after this frame; the quit hooks run first.
    void Quit();
    bool HasQuit() const { return quit; }

    template <class T>
    T& GetSystem()
    {
        return static_cast<T&>(*systems.at(typeid(T)));
    }

    // Calls f for every component that overrides the hook and whose object is active, enabled or not.
    template <class F>
    void ForEach(Hook hook, F&& f);

    Scheduler scheduler;
    Event<Scene&> sceneLoaded;

private:
    friend class Component;
    friend class Object;
    friend class Scene;
    friend struct RuntimeAccess;

    void RunStarts();
    template <void (Component::*Call)()>
    void RunHook(Hook hook);
    void RunFixedSteps(float seconds);
    void RunDestructions();
    void RunSceneChanges();
    bool IsReady(const SceneLoad& load) const;
    void GiveUpWhatGoesWith(const SceneLoad& failed);
    void RunFirstCalls();
    void ReadNow(SceneLoad& load);
    void LoadNow(SceneLoad& load);
    void UnloadNow(Scene& scene);
    void Register(Component& component);
    void EndTree(Object& object);
    void FinishTree(Object& object);
    void DeleteEnded();
    void TakeOutEnded();
    void ForgetTree(Object& object);
    void FreeLeftovers(double seconds);

    struct Clock
    {
        double now = 0, realNow = 0, sceneLoaded = 0;
        float delta = 0, realDelta = 0, untilStep = 0;
        struct Hold
        {
            Ref<Tracked> holder;
            float scale;
        };
        std::vector<Hold> holds; // time.h
        uint64_t frame = 0;
        bool manual = true;
        std::optional<std::chrono::system_clock::time_point> date; // none: the device's
        double dateSetAt = 0;
    };
    struct Request
    {
        std::shared_ptr<SceneLoad> load; // none for an unload
        std::string unload;
    };

    Clock clock;
    bool quit = false;
    bool isArriving = false;  // the creation hooks of a scene run
    uint64_t lastArrival = 0; // of a scene from the background: the frame
    std::unordered_map<std::type_index, std::unique_ptr<System>> systems;
    std::vector<System*> systemOrder;

    std::array<std::vector<Component*>, 64> hooked; // by hook, in order of creation
    std::vector<Component*> toStart;
    std::vector<Ref<Tracked>> toDestroy;
    std::vector<Object*> endedObjects; // their hooks have run; freed together
    std::vector<Component*> endedComponents;
    std::vector<Object*> leftovers; // of scenes that have gone

    std::vector<std::unique_ptr<Scene>> loaded;
    std::vector<Scene*> loadedList;
    std::unique_ptr<Scene> kept;
    Scene* active = nullptr;
    std::deque<Request> requests;
};

// Logs an exception that a hook or a handler let out.
void ReportException(const Object* object, std::string_view where, const char* what);

namespace detail
{
struct SystemEntry
{
    int place;
    std::type_index type;
    std::unique_ptr<System> (*create)();
};
std::vector<SystemEntry>& SystemEntries();
std::vector<void (*)()>& FirstCalls();
}

template <class F>
void Runtime::ForEach(Hook hook, F&& f)
{
    auto& list = hooked[static_cast<int>(hook)];
    for (size_t i = 0, end = list.size(); i < end; ++i) // f may create more
    {
        Component& component = *list[i];
        if (!component.Owner().IsActive() || component.ended) continue;
        try
        {
            f(component);
        }
        catch (const std::exception& error)
        {
            ReportException(&component.Owner(), component.Class().name, error.what());
        }
    }
}

}

#define ENGINE_SYSTEM(T, place)                                                                                        \
    static const bool ENGINE_JOIN(system, __COUNTER__) = [] {                                                          \
        ::engine::detail::SystemEntries().push_back(                                                                   \
            {place, typeid(T), []() -> std::unique_ptr<::engine::System> { return std::make_unique<T>(); }});          \
        return true;                                                                                                   \
    }();

// Runs a function once, before the first scene of a run is loaded.
#define BEFORE_FIRST_SCENE(function)                                                                                   \
    static const bool ENGINE_JOIN(firstCall, __COUNTER__) = [] {                                                       \
        ::engine::detail::FirstCalls().push_back(function);                                                            \
        return true;                                                                                                   \
    }();

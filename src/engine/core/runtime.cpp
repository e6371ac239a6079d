#include "engine/core/runtime.h"

#include "engine/core/log.h"
#include "engine/core/moved_objects.h"
#include "engine/core/runtime_access.h"
#include "engine/core/time.h"

#include <algorithm>

namespace engine
{

namespace
{
constexpr double Forever = std::numeric_limits<double>::infinity();

Runtime* current = nullptr;

// The other hooks are called where their news arises.
constexpr HookSet HooksForAll = HookBit(Hook::OnFrame) | HookBit(Hook::OnLateFrame) | HookBit(Hook::OnFixedStep) |
                                HookBit(Hook::OnPause) | HookBit(Hook::OnFocus) | HookBit(Hook::OnQuit) |
                                HookBit(Hook::OnVisible) | HookBit(Hook::OnInvisible);
}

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
    RunFirstCalls();
}

Runtime::~Runtime()
{
    RuntimeAccess::EndScenes();
    FreeLeftovers(Forever);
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
    clock.delta = seconds * time::Scale();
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
    FreeLeftovers(time::IsManual() ? Forever : 0.001);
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
    while (time::Scale() > 0 && clock.untilStep >= time::FixedStep())
    {
        const float step = time::FixedStep();
        clock.untilStep -= step;
        clock.delta = step;
        RunStarts(); // what the step before has created takes part
        RunHook<&Component::OnFixedStep>(Hook::OnFixedStep);
        for (System* system : systemOrder) system->OnPhysics(step);
        scheduler.RunWaiting(RunningRoutine::Waits::FixedStep);
    }
    clock.delta = frameDelta;
    // Steps that a slow frame still had to do when the game was stopped are not made up for later.
    if (time::Scale() == 0) clock.untilStep = std::fmod(clock.untilStep, time::FixedStep());
}

void Runtime::Register(Component& component)
{
    for (HookSet hooks = component.Class().hooks & HooksForAll; hooks; hooks &= hooks - 1)
        hooked[std::countr_zero(hooks)].push_back(&component);
}

Component* detail::FindOnlyOne(Hook hook, bool (*isWanted)(Component*))
{
    Component* found = nullptr;
    int count = 0;
    Runtime::Get().ForEach(hook, [&](Component& component) {
        if (isWanted(&component)) found = &component, ++count;
    });
    return count == 1 ? found : nullptr;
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
    for (bool isNew = true; std::exchange(isNew, false);) // hooks may change the list
        for (size_t i = 0; i < object.children.size(); ++i)
            if (!object.children[i]->ended) FinishTree(*object.children[i]), isNew = true;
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
    TakeOutEnded();
    for (Object* object : std::exchange(endedObjects, {})) delete object;
}

void Runtime::TakeOutEnded()
{
    auto ended = [](Component* c) { return c->ended; };
    for (auto& list : hooked) std::erase_if(list, ended);
    std::erase_if(toStart, ended);
    for (auto& moved : MovedObjects::lists) std::erase_if(moved, [](Object* object) { return object->ended; });
    for (Component* component : std::exchange(endedComponents, {}))
        std::erase_if(component->owner->components, [&](auto& c) { return c.get() == component; });
}

void Runtime::ForgetTree(Object& object)
{
    object.Forget();
    for (const auto& component : object.components) component->Forget();
    for (Object* child : object.children) ForgetTree(*child);
}

// A city takes half a frame to free. Nothing refers to it any more, so that can wait for the frames after.
void Runtime::FreeLeftovers(double seconds)
{
    const auto begin = std::chrono::steady_clock::now();
    while (!leftovers.empty() && std::chrono::steady_clock::now() - begin < std::chrono::duration<double>(seconds))
    {
        Object& last = *leftovers.back();
        if (!last.children.empty())
        {
            leftovers.push_back(last.children.back());
            last.children.pop_back();
            continue;
        }
        leftovers.pop_back();
        delete &last;
    }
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

}

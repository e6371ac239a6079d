// What gives a scene object its behaviour. Derive from it, write COMPONENT(Name) in the class, override the hooks.
#pragma once

#include "engine/core/class_info.h"
#include "engine/core/routine.h"

#include <functional>
#include <string_view>
#include <vector>

namespace engine
{

class Object;
class Collider;
struct Collision;
struct Pointer;

void Destroy(Component* component);

class Component : public Tracked
{
public:
    Object& Owner() const { return *owner; }

    // The component's own switch. It runs while this is on and its object is active.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool enabled);
    bool IsRunning() const { return running; }
    bool IsCreated() const { return created; } // its creation hook has run

    // A component of the same object; none where it has none.
    template <class T>
    T* Get() const;

    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    // Calls of a named operation after a delay in game time. They survive deactivation and die with the component.
    void CallLater(std::string_view operation, float delay);
    void CallEvery(std::string_view operation, float delay, float period);
    void CancelCall(std::string_view operation);
    void CancelCalls();
    bool IsCallPending(std::string_view operation) const;

    // The hooks. Do not call them: the engine does, in this order.
    //
    // Of a scene that comes while the game goes on, before anything of it is there: work for another thread, for which the
    // scene waits. In other scenes it is not called, and the creation hook has to do it.
    virtual std::function<void()> GetReady() { return {}; }
    // Once, when the object is active for the first time. All authored fields of the scene are set.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    // Once, before the first frame in which the component runs.
    virtual void OnStart() {}
    virtual void OnFixedStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    // The application was paused or resumed, gained or lost the focus, is about to end.
    virtual void OnPause(bool) {}
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

    // Physics (physics/collider.h); these reach disabled components too.
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnCollisionEnter(const Collision&) {}
    virtual void OnCollisionStay(const Collision&) {}
    virtual void OnCollisionExit(const Collision&) {}

    // A renderer of the same object came into the view of a camera, or left the last one.
    virtual void OnVisible() {}
    virtual void OnInvisible() {}

    // A finger or the mouse on an interface element (input/pointer.h).
    virtual void OnPointerEnter(const Pointer&) {}
    virtual void OnPointerExit(const Pointer&) {}
    virtual void OnPointerDown(const Pointer&) {}
    virtual void OnPointerUp(const Pointer&) {}
    virtual void OnPointerClick(const Pointer&) {}
    virtual void OnDragBegin(const Pointer&) {}
    virtual void OnDrag(const Pointer&) {}
    virtual void OnDragEnd(const Pointer&) {}

private:
    friend class Object;
    friend class Runtime;
    friend class Scheduler;
    friend class ObjectBuilder;
    friend void Destroy(Component* component);

    void UpdateRunning();
    void Create();
    void Finish(); // disables and destroys

    Object* owner = nullptr;
    bool enabled = true;  // the switch
    bool created = false; // the creation hook has run
    bool running = false; // between enable and disable
    bool started = false;
    bool dying = false;
    bool ended = false; // the destruction hook has run
    std::vector<std::shared_ptr<RunningRoutine>> routines;
};

}

// The hooks that the class or one of its bases overrides. An override that can't be named from here is a private one of
// a base.
#define ENGINE_HOOK_BIT(name)                                                                                          \
    if constexpr (requires { &S::name; })                                                                              \
    {                                                                                                                  \
        if (!std::is_same_v<decltype(&S::name), decltype(&::engine::Component::name)>)                                 \
            hooks |= ::engine::HookBit(::engine::Hook::name);                                                          \
    }                                                                                                                  \
    else                                                                                                               \
        hooks |= ::engine::HookBit(::engine::Hook::name);

// Stands first in every component class.
#define COMPONENT(T) COMPONENT_AS(T, #T)
#define COMPONENT_AS(T, name)                                                                                          \
public:                                                                                                                \
    template <class S>                                                                                                 \
    static constexpr ::engine::HookSet OverriddenHooks()                                                               \
    {                                                                                                                  \
        ::engine::HookSet hooks = 0;                                                                                   \
        ENGINE_HOOKS(ENGINE_HOOK_BIT)                                                                                  \
        return hooks;                                                                                                  \
    }                                                                                                                  \
    SCENE_CLASS_AS(T, name)

#include "engine/core/component.h"

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/runtime.h"

namespace engine
{

namespace
{
// Hooks of one component must not keep those of others from running.
void Guarded(Component& component, std::string_view hook, void (Component::*call)())
{
    try
    {
        (component.*call)();
    }
    catch (const std::exception& error)
    {
        ReportException(&component.Owner(), fmt::format("{}.{}", component.Class().name, hook), error.what());
    }
}
}

void Component::SetEnabled(bool on)
{
    if (enabled == on) return;
    enabled = on;
    UpdateRunning();
}

void Component::Create()
{
    if (created || dying) return;
    created = true;
    Runtime::Get().Register(*this);
    Guarded(*this, "OnCreate", &Component::OnCreate);
}

void Component::UpdateRunning()
{
    const bool run = created && enabled && !ended && owner->active;
    if (run == running || (run && (dying || owner->IsDying()))) return;
    running = run;
    if (run && !started) Runtime::Get().toStart.push_back(this);
    run ? Guarded(*this, "OnEnable", &Component::OnEnable) : Guarded(*this, "OnDisable", &Component::OnDisable);
}

void Component::Finish()
{
    if (ended) return;
    ended = true;
    StopRoutines();
    if (running)
    {
        running = false;
        Guarded(*this, "OnDisable", &Component::OnDisable);
    }
    if (created) Guarded(*this, "OnDestroy", &Component::OnDestroy);
}

RoutineHandle Component::StartRoutine(Routine routine)
{
    if (!owner->IsActive() || ended)
    {
        log::Warning("{}: {} can't start a routine: its object is switched off or gone", owner->Path(), Class().name);
        return {};
    }
    std::erase_if(routines, [](const auto& r) { return r->done; });
    return Runtime::Get().scheduler.Start(std::move(routine), this);
}

void Component::StopRoutines()
{
    for (auto& routine : std::exchange(routines, {})) routine->Stop();
}

void Component::CallLater(std::string_view operation, float delay)
{
    Runtime::Get().scheduler.CallLater(*this, std::string(operation), delay, -1);
}

void Component::CallEvery(std::string_view operation, float delay, float period)
{
    Runtime::Get().scheduler.CallLater(*this, std::string(operation), delay, period);
}

void Component::CancelCall(std::string_view operation)
{
    if (!operation.empty()) Runtime::Get().scheduler.CancelCalls(*this, operation);
}

void Component::CancelCalls() { Runtime::Get().scheduler.CancelCalls(*this, ""); }

bool Component::IsCallPending(std::string_view operation) const
{
    return Runtime::Get().scheduler.IsPending(*this, operation);
}

}

#include "engine/core/scheduler.h"

#include "engine/core/class_info.h"
#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"

#include <algorithm>
#include <cmath>
#include <queue>

namespace engine
{

using Waits = RunningRoutine::Waits;

namespace
{
constexpr double Early = 0.0005; // seconds: sums of frame times fall short of round numbers by less

void Report(const Component* owner, std::string_view where, const char* what)
{
    if (owner)
        ReportException(&owner->Owner(), fmt::format("{} of {}", where, owner->Class().name), what);
    else
        ReportException(nullptr, where, what);
}
}

RunningRoutine::RunningRoutine(Routine started, Component* owner)
    : routine(std::move(started)), innermost(routine.handle), owner(owner), detached(!owner)
{
    routine.handle.promise().running = this;
}

// A condition may stop its own routine, and one that fails ends it.
bool RunningRoutine::IsReady()
{
    if (done || waits != Waits::Condition) return !done;
    try
    {
        return condition() && !done;
    }
    catch (const std::exception& error)
    {
        Report(owner, "the condition of a routine", error.what());
        Stop();
        return false;
    }
}

void RunningRoutine::Step()
{
    stepping = true;
    waits = Waits::Nothing;
    condition = nullptr; // it may hold something large, such as the answer that it waited for
    innermost.resume();
    stepping = false;
    if (routine.handle.done())
    {
        done = true;
        if (std::exception_ptr failure = routine.handle.promise().failure)
        {
            try
            {
                std::rethrow_exception(failure);
            }
            catch (const std::exception& error)
            {
                Report(owner, "a routine", error.what());
            }
            catch (...)
            {
                Report(owner, "a routine", "an unknown exception");
            }
        }
    }
    else if (stopped)
        done = true;
    if (done) routine = Routine({});
}

void RunningRoutine::Stop()
{
    stopped = true;
    if (stepping || done) return;
    done = true;
    routine = Routine({});
}

void RunningRoutine::Wait(Waits kind, double when, std::function<bool()> test)
{
    waits = kind;
    due = when;
    condition = std::move(test);
    notBefore = time::FrameCount() + 1;
    order = Runtime::Get().scheduler.NextOrder();
}

bool RoutineHandle::IsRunning() const { return running && !running->done && !running->stopped; }
void RoutineHandle::Stop() const
{
    if (running) running->Stop();
}

Routine::~Routine()
{
    if (handle) handle.destroy();
}

std::coroutine_handle<> Routine::promise_type::Finish::await_suspend(Handle done) noexcept
{
    promise_type& promise = done.promise();
    if (!promise.caller) return std::noop_coroutine();
    promise.running->innermost = promise.caller;
    return promise.caller;
}

std::coroutine_handle<> Routine::promise_type::Inner::await_suspend(Handle outer) noexcept
{
    RunningRoutine* running = outer.promise().running;
    handle.promise().caller = outer;
    handle.promise().running = running;
    running->innermost = handle;
    return handle;
}

void Routine::promise_type::Inner::await_resume()
{
    if (handle.promise().failure) std::rethrow_exception(handle.promise().failure);
}

Routine::promise_type::Inner::~Inner()
{
    if (handle) handle.destroy();
}

using Pause = Routine::promise_type::Pause;

Pause Routine::promise_type::await_transform(Seconds wait)
{
    bool real = running->detached;
    running->Wait(real ? Waits::RealTime : Waits::GameTime, (real ? time::RealNow() : time::Now()) + wait.seconds);
    return {};
}
Pause Routine::promise_type::await_transform(RealSeconds wait)
{
    running->Wait(Waits::RealTime, time::RealNow() + wait.seconds);
    return {};
}
Pause Routine::promise_type::await_transform(NextFrame)
{
    running->Wait(Waits::Frame);
    return {};
}
Pause Routine::promise_type::await_transform(EndOfFrame)
{
    running->Wait(Waits::FrameEnd);
    running->notBefore = 0;
    return {};
}
Pause Routine::promise_type::await_transform(NextFixedStep)
{
    running->Wait(Waits::FixedStep);
    running->notBefore = 0;
    return {};
}
Pause Routine::promise_type::await_transform(Until wait)
{
    running->Wait(Waits::Condition, 0, std::move(wait.condition));
    return {};
}
Pause Routine::promise_type::await_transform(RoutineHandle other)
{
    return await_transform(Until([other] { return !other.IsRunning(); }));
}
Routine::promise_type::Inner Routine::promise_type::await_transform(Routine inner)
{
    return Inner{std::exchange(inner.handle, {})};
}

RoutineHandle Detach(Routine task) { return Runtime::Get().scheduler.Start(std::move(task), nullptr); }

RoutineHandle Scheduler::Start(Routine routine, Component* owner)
{
    auto running = std::make_shared<RunningRoutine>(std::move(routine), owner);
    routines.push_back(running);
    if (owner) owner->routines.push_back(running); // before its first step, which may stop it
    running->Step();
    return RoutineHandle(running);
}

void Scheduler::CallLater(Component& target, std::string operation, float delay, float period)
{
    if (!target.Class().HasOperation(operation))
        return log::Error("{}: {} has no operation \"{}\" to call later", target.Owner().Path(), target.Class().name,
                          operation);
    calls.push_back(
        std::make_shared<Call>(Call{&target, std::move(operation), {}, time::Now() + delay, period, NextOrder()}));
}

void Scheduler::Run(std::function<void()> function, float delay)
{
    calls.push_back(
        std::make_shared<Call>(Call{nullptr, "", std::move(function), time::Now() + delay, -1, NextOrder()}));
}

void Scheduler::CancelCalls(const Component& target, std::string_view operation)
{
    for (auto& call : calls)
        if (call->target == &target && (operation.empty() || call->operation == operation)) call->cancelled = true;
}

bool Scheduler::IsPending(const Component& target, std::string_view operation) const
{
    return std::ranges::any_of(calls, [&](const auto& call) {
        return !call->cancelled && call->target == &target && call->operation == operation;
    });
}

void Scheduler::RunCall(std::shared_ptr<Call> call)
{
    try
    {
        if (call->function)
            call->function();
        else if (call->target)
            CallOperation(*call->target, call->operation);
    }
    catch (const std::exception& error)
    {
        ReportException(call->target ? &call->target->Owner() : nullptr, call->operation, error.what());
    }
}

void Scheduler::RunDue()
{
    struct Due
    {
        double late; // seconds since it was due
        uint64_t order;
        std::shared_ptr<RunningRoutine> routine;
        std::shared_ptr<Call> call;
        bool operator<(const Due& other) const { return late != other.late ? late < other.late : order > other.order; }
    };
    std::priority_queue<Due> due;

    const double now = time::Now() + Early, realNow = time::RealNow() + Early;
    const uint64_t frame = time::FrameCount();
    std::erase_if(routines, [](const auto& r) { return r->done; });
    for (auto& r : routines)
    {
        if (r->notBefore > frame) continue;
        if (r->waits == Waits::GameTime && r->due <= now)
            due.push({now - r->due, r->order, r, {}});
        else if (r->waits == Waits::RealTime && r->due <= realNow)
            due.push({realNow - r->due, r->order, r, {}});
        else if (r->waits == Waits::Frame || r->waits == Waits::Condition)
            due.push({0, r->order, r, {}});
    }
    std::erase_if(calls, [](const auto& c) { return c->cancelled || (!c->function && !c->target); });
    for (auto& c : calls)
        if (c->due <= now) due.push({now - c->due, c->order, {}, c});

    while (!due.empty())
    {
        Due next = due.top();
        due.pop();
        if (next.routine)
        {
            if (next.routine->IsReady()) next.routine->Step();
            continue;
        }
        Call& call = *next.call;
        if (call.cancelled || (!call.function && !call.target)) continue;
        if (call.period < 0)
            call.cancelled = true;
        else if (call.period > 0)
            call.due += std::max(call.period, 0.001f);
        else
            call.due = std::nextafter(now, HUGE_VAL); // once in each frame
        RunCall(next.call);
        if (!call.cancelled && call.due <= now) due.push({now - call.due, call.order, {}, next.call});
    }
}

void Scheduler::RunWaiting(Waits kind)
{
    // By index: a step may start further routines, which wait for the next time.
    for (size_t i = 0, end = routines.size(); i < end; ++i)
        if (auto r = routines[i]; !r->done && r->waits == kind) r->Step();
}

}

// Work that waits: routines that belong to a component, and detached tasks without an owner.
//
//     engine::Routine NoStoppingLane::ShowWarning()
//     {
//         line->Flash();
//         co_await engine::Seconds(0.5f);
//         line->Rest();
//     }
//     ...
//     StartRoutine(ShowWarning());      // in a component: ends when its object is switched off or destroyed
//     engine::Detach(Fetch());          // bound to no object; every wait is in real time
//
// A routine runs at once up to its first wait, and goes on in a later frame. Pass what a routine needs as arguments
// by value: a closure's captures die before its routine does.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>

namespace engine
{

class Component;

// Seconds of game time: slowed and stopped by the time scale.
struct Seconds
{
    explicit Seconds(float seconds) : seconds(seconds) {}
    float seconds;
};
struct RealSeconds
{
    explicit RealSeconds(float seconds) : seconds(seconds) {}
    float seconds;
};
struct NextFrame
{
};
// After the frame has been drawn.
struct EndOfFrame
{
};
// After the next physics step.
struct NextFixedStep
{
};
// As soon as the condition holds; looked at once in every frame.
struct Until
{
    template <class F>
    explicit Until(F condition) : condition(std::move(condition))
    {
    }
    std::function<bool()> condition;
};

struct RunningRoutine; // scheduler.h

// Tells a started routine from others. Copies mean the same routine.
class RoutineHandle
{
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RunningRoutine> running) : running(std::move(running)) {}

    bool IsRunning() const;
    // Ends it where it waits. A routine that stops itself finishes the step that it is in.
    void Stop() const;

private:
    std::shared_ptr<RunningRoutine> running;
};

class Routine
{
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    struct promise_type
    {
        RunningRoutine* running = nullptr;
        Handle caller; // the routine that waits for this one
        std::exception_ptr failure;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        struct Finish
        {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(Handle done) noexcept;
            void await_resume() noexcept {}
        };
        Finish final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { failure = std::current_exception(); }

        struct Pause
        {
            bool await_ready() const noexcept { return false; }
            void await_suspend(Handle) const noexcept {}
            void await_resume() const noexcept {}
        };
        Pause await_transform(Seconds wait);
        Pause await_transform(RealSeconds wait);
        Pause await_transform(NextFrame wait);
        Pause await_transform(EndOfFrame wait);
        Pause await_transform(NextFixedStep wait);
        Pause await_transform(Until wait);
        Pause await_transform(RoutineHandle other);

        // Runs another routine to its end as a part of this one.
        struct Inner
        {
            Handle handle;
            bool await_ready() const noexcept { return false; }
            std::coroutine_handle<> await_suspend(Handle outer) noexcept;
            void await_resume();
            ~Inner();
        };
        Inner await_transform(Routine inner);

        // Other awaitables (worker jobs) bring their own way to wait.
        template <class T>
        requires requires(T t) { t.AwaitIn(*static_cast<promise_type*>(nullptr)); }
        auto await_transform(T awaitable) { return awaitable.AwaitIn(*this); }
    };

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine();

private:
    friend struct RunningRoutine;
    friend struct promise_type;
    explicit Routine(Handle handle) : handle(handle) {}

    Handle handle;
};

// Starts a task that no object owns. Its waits are in real time whatever the time scale, and it goes on across scenes.
RoutineHandle Detach(Routine task);

}

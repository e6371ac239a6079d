// Runs what waits: routines, detached tasks and delayed calls.
#pragma once

#include "engine/core/ref.h"
#include "engine/core/routine.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

struct RunningRoutine
{
    enum class Waits { Nothing, GameTime, RealTime, Frame, FrameEnd, FixedStep, Condition };

    RunningRoutine(Routine routine, Component* owner);
    bool IsReady(); // for its next step, once its time has come
    void Step();
    void Stop();

    Routine routine;
    Routine::Handle innermost; // where it goes on
    Ref<Component> owner;      // none for a detached task
    bool detached;
    bool stepping = false;
    bool stopped = false; // stopped itself, and still finishes its step
    bool done = false;

    void Wait(Waits kind, double due = 0, std::function<bool()> condition = {});
    Waits waits = Waits::Nothing;
    double due = 0; // on the clock it waits for
    std::function<bool()> condition;
    uint64_t notBefore = 0; // frame
    uint64_t order = 0;
};

class Scheduler
{
public:
    RoutineHandle Start(Routine routine, Component* owner);

    void CallLater(Component& target, std::string operation, float delay, float period);
    void CancelCalls(const Component& target, std::string_view operation); // empty: all of them
    bool IsPending(const Component& target, std::string_view operation) const;
    void Run(std::function<void()> function, float delay); // game time

    // What is due now, by due time, then by registration.
    void RunDue();
    void RunWaiting(RunningRoutine::Waits kind);
    uint64_t NextOrder() { return ++lastOrder; }

private:
    struct Call
    {
        Ref<Component> target;
        std::string operation;
        std::function<void()> function; // in place of an operation
        double due;
        float period; // below 0: once
        uint64_t order;
        bool cancelled = false;
    };

    void RunCall(std::shared_ptr<Call> call);

    std::vector<std::shared_ptr<RunningRoutine>> routines;
    std::vector<std::shared_ptr<Call>> calls;
    uint64_t lastOrder = 0;
};

}

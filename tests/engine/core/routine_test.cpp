// Clocks, routines, delayed calls and detached tasks.

#include "support/engine_test.h"

using namespace engine;

namespace
{

class Worker : public Component
{
    COMPONENT(Worker)

public:
    bool worksToTheLast = false;

    void Ring() { notes.push_back("ring"); }
    void OnDisable() override
    {
        if (worksToTheLast) StartRoutine(Count("last", 0.01f));
    }

    Routine Count(std::string name, float pause)
    {
        for (int i = 1;; ++i)
        {
            notes.push_back(name + std::to_string(i));
            co_await engine::Seconds(pause);
        }
    }
    Routine Nested()
    {
        notes.push_back("outer");
        co_await Inner();
        notes.push_back("outer again");
        try
        {
            co_await Failing();
        }
        catch (const std::exception& error)
        {
            notes.push_back(error.what());
        }
    }
    Routine Inner()
    {
        co_await NextFrame();
        notes.push_back("inner");
    }
    Routine Failing()
    {
        co_await NextFrame();
        throw std::runtime_error("failed");
    }
    Routine StopsItself()
    {
        StopRoutines();
        notes.push_back("still here");
        co_await NextFrame();
        notes.push_back("never");
    }
};
SCENE_OPERATIONS(Worker, Ring, Nested)

class RoutineTest : public EngineTest
{
protected:
    Worker& worker = CreateObject("worker").Add<Worker>();
};

Routine Task(float seconds)
{
    co_await engine::Seconds(seconds);
    notes.push_back("task");
}

}

TEST_F(RoutineTest, RunsAtOnceAndEndsWithItsObject)
{
    worker.StartRoutine(worker.Count("a", 0.1f));
    EXPECT_EQ(Taken(), (Notes{"a1"}));
    Seconds(0.22f);
    EXPECT_EQ(Taken(), (Notes{"a2", "a3"}));
    worker.Owner().SetActive(false);
    worker.Owner().SetActive(true);
    Seconds(0.5f);
    EXPECT_TRUE(Taken().empty());

    worker.StartRoutine(worker.StopsItself());
    Seconds(0.1f);
    EXPECT_EQ(Taken(), (Notes{"still here"}));

    // Nothing begins on an object that is on its way out: it would go on without it.
    worker.worksToTheLast = true;
    Destroy(&worker.Owner());
    Seconds(0.1f);
    EXPECT_TRUE(Taken().empty());
}

TEST_F(RoutineTest, AConditionMayFailOrStopItsOwnRoutine)
{
    auto wait = [](std::function<bool()> condition) -> Routine {
        co_await Until(condition);
        notes.push_back("went on");
    };
    log::Capture log;
    RoutineHandle failing = Detach(wait([]() -> bool { throw std::runtime_error("no such car"); }));
    RoutineHandle stopped;
    stopped = Detach(wait([&] {
        stopped.Stop();
        return true;
    }));
    Detach(Task(0.01f));
    Frames(2);
    EXPECT_EQ(Taken(), (Notes{"task"}));
    EXPECT_EQ(log.Count(log::Level::Error), 1);
    EXPECT_TRUE(log.Contains("no such car"));
    EXPECT_FALSE(failing.IsRunning());
}

TEST_F(RoutineTest, RoutinesWaitForOthersAndCatchTheirFailures)
{
    RoutineHandle handle = worker.StartRoutine(worker.Nested());
    EXPECT_EQ(Taken(), (Notes{"outer"}));
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"inner", "outer again"}));
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"failed"}));
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(RoutineTest, DelayedCallsSurviveDeactivationAndAreCancelledByName)
{
    worker.CallLater("Ring", 0.1f);
    worker.Owner().SetActive(false);
    worker.StopRoutines();
    Seconds(0.2f);
    EXPECT_EQ(Taken(), (Notes{"ring"}));

    worker.CallEvery("Ring", 0, 0.005f); // catches up within a frame
    Frames(2);
    EXPECT_GE(Taken().size(), 4u);
    EXPECT_TRUE(worker.IsCallPending("Ring"));
    worker.CancelCall("Ring");
    Frames(2);
    EXPECT_TRUE(Taken().empty());
    worker.CallEvery("Ring", 0, 0); // once in each frame
    Frames(3);
    EXPECT_EQ(Taken().size(), 3u);
    worker.CancelCall("Ring");

    log::Capture log;
    worker.CallLater("Sing", 1);
    EXPECT_TRUE(log.Contains("no operation \"Sing\""));
    worker.CallLater("Ring", 0.1f);
    Destroy(&worker.Owner());
    Seconds(0.3f);
    EXPECT_TRUE(Taken().empty());
}

TEST_F(RoutineTest, WhatIsDueRunsByDueTimeThenInOrder)
{
    auto note = [](const char* text) { return [text] { notes.push_back(text); }; };
    runtime->scheduler.Run(note("late"), 0.015f);
    runtime->scheduler.Run(note("early"), 0.005f);
    runtime->scheduler.Run(note("early too"), 0.005f);
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"early", "early too", "late"}));
}

TEST_F(RoutineTest, GameTimeStandsStillWhileRealTimeGoesOn)
{
    time::Hold(worker, 0);
    worker.StartRoutine(worker.Count("a", 0.1f));
    Detach(Task(0.1f));
    Taken();
    Seconds(0.3f);
    EXPECT_EQ(Taken(), (Notes{"task"}));
    EXPECT_EQ(time::Delta(), 0);
    time::Hold(worker, 0.5f);
    EXPECT_FLOAT_EQ(time::FixedStep(), 0.015f);
    Seconds(0.22f);
    EXPECT_EQ(Taken(), (Notes{"a2"}));

    RoutineHandle task = Detach(Task(0.1f));
    task.Stop();
    Seconds(0.3f);
    EXPECT_EQ(Taken(), (Notes{"a3"}));
    time::Release(worker);
    EXPECT_FLOAT_EQ(time::FixedStep(), 0.03f);
}

// Jobs on other threads and the way of their results to the main thread.

#include "engine/core/workers.h"
#include "support/engine_test.h"

#include <atomic>

using namespace engine;

namespace
{

int Slowly(int value)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return value;
}

Routine Fetch()
{
    notes.push_back("got " + std::to_string(co_await InBackground([] { return Slowly(1); })));
    try
    {
        co_await InBackground([] { throw std::runtime_error("no luck"); });
    }
    catch (const std::exception& error)
    {
        notes.push_back(error.what());
    }
}

class WorkersTest : public EngineTest
{
protected:
};

}

TEST_F(WorkersTest, ResultsReachTheNextFrameHoweverSlowAThreadIs)
{
    const auto main = std::this_thread::get_id();
    RunInBackground([] { return Slowly(7); },
                    [&](int result) {
                        EXPECT_EQ(std::this_thread::get_id(), main);
                        notes.push_back(std::to_string(result));
                        RunInBackground([] {}, [] { notes.push_back("then"); });
                    });
    RunInBackground([&] { EXPECT_NE(std::this_thread::get_id(), main); }, [] { notes.push_back("quick"); });
    EXPECT_TRUE(notes.empty());
    Frames(1);
    EXPECT_EQ(notes, (std::vector<std::string>{"7", "quick"}));
    Frames(1);
    EXPECT_EQ(notes.back(), "then");
}

TEST_F(WorkersTest, RoutinesGetResultsAndFailures)
{
    Detach(Fetch());
    Frames(1);
    EXPECT_EQ(notes, (std::vector<std::string>{"got 1"}));
    Frames(1);
    EXPECT_EQ(notes.back(), "no luck");

    log::Capture log;
    RunInBackground([]() -> int { throw std::runtime_error("broken picture"); }, [](int) { notes.push_back("never"); });
    Frames(1);
    EXPECT_TRUE(log.Contains("broken picture"));
    EXPECT_EQ(notes.back(), "no luck");
}

TEST_F(WorkersTest, AWindowWaitsForNoJobButTheEndOfTheGameDoes)
{
    time::SetManual(false);
    std::atomic<bool> mayEnd = false, ended = false;
    RunInBackground(
        [&] {
            while (!mayEnd) std::this_thread::yield();
            Slowly(0);
            ended = true;
        },
        [] { notes.push_back("done"); });
    Frames(3);
    EXPECT_TRUE(notes.empty());
    mayEnd = true;
    runtime.reset();
    EXPECT_TRUE(ended);
}

#include "support/engine_test.h"

using namespace engine;

namespace
{

int loadTimeCalls = 0;
BEFORE_FIRST_SCENE([] { ++loadTimeCalls; })

int goodbyes = 0;

class Leaver : public Component
{
    COMPONENT(Leaver)
    void OnQuit() override
    {
        ++goodbyes;
        throw std::runtime_error("no way to say goodbye");
    }
};

class Stepper : public Component
{
    COMPONENT(Stepper)

public:
    int steps = 0;
    std::function<void()> inStep; // once

private:
    void OnFixedStep() override
    {
        ++steps;
        if (inStep) std::exchange(inStep, {})();
    }
};

}

using RunTest = AssetTest;

TEST_F(RunTest, LoadTimeCallsComeOnceInEveryRun)
{
    WriteScene("One", "");
    loadTimeCalls = 0;
    for (int run = 1; run <= 2; ++run)
    {
        Restart();
        EXPECT_EQ(loadTimeCalls, run);
        LoadScene("One");
        EXPECT_EQ(loadTimeCalls, run);
    }
}

TEST_F(RunTest, WhatAStepOfASlowFrameDoesCountsInThoseThatAreLeft)
{
    auto& first = CreateObject("First").Add<Stepper>();
    Stepper* second = nullptr;
    first.inStep = [&] { second = &CreateObject("Second").Add<Stepper>(); };
    runtime->Frame(0.1f);
    EXPECT_EQ(first.steps, 3);
    EXPECT_EQ(second->steps, 2);

    first.inStep = [&] { time::Hold(first, 0); };
    runtime->Frame(0.1f);
    time::Release(first);
    runtime->Frame(0);
    EXPECT_EQ(first.steps, 4);
}

TEST_F(RunTest, QuittingReachesEverybodyOnce)
{
    log::Capture log;
    CreateObject("First").Add<Leaver>();
    CreateObject("Second").Add<Leaver>();
    runtime->Quit();
    runtime->Quit();
    EXPECT_TRUE(runtime->HasQuit());
    EXPECT_EQ(goodbyes, 2);
    EXPECT_TRUE(log.Contains("/First"));
}

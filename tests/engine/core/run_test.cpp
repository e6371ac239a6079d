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

}

using RunTest = AssetTest;

TEST_F(RunTest, LoadTimeCallsComeOnceInEveryRun)
{
    WriteScene("One", "");
    loadTimeCalls = 0;
    for (int run = 1; run <= 2; ++run, Restart())
    {
        LoadScene("One");
        LoadScene("One");
        EXPECT_EQ(loadTimeCalls, run);
    }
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

#include "support/engine_test.h"

namespace engine
{

using TimeTest = AssetTest;

TEST_F(TimeTest, TheSlowestHoldCountsUntilItIsReleasedOrGone)
{
    Object &haste = CreateObject("Haste"), &hazard = CreateObject("Hazard"), &pause = CreateObject("Pause");
    time::Hold(haste, 8);
    EXPECT_EQ(time::Scale(), 8);
    time::Hold(hazard, 0.5f);
    time::Hold(hazard, 0.2f);
    time::Hold(pause, 0);
    time::EndSlowMotion();
    EXPECT_EQ(time::Scale(), 0);
    time::Release(pause);
    EXPECT_EQ(time::Scale(), 0.2f) << "it waits while the game stands still";
    time::EndSlowMotion();
    EXPECT_EQ(time::Scale(), 8);
    Destroy(&haste);
    Frames(1);
    EXPECT_EQ(time::Scale(), 1);
}

TEST_F(TimeTest, ASceneLeavesNoneBehind)
{
    WriteScene("Level", "");
    WriteScene("Menu", "");
    LoadScene("Level");
    time::Hold(CreateObject("Pause"), 0);
    LoadScene("Menu");
    EXPECT_EQ(time::Scale(), 1);
}

}

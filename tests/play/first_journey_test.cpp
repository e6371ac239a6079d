// The first quarter of an hour of a new player, from the first start to the fourth lesson, all of it driven.

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"
#include "support/first_street.h"
#include "support/lesson_driver.h"
#include "support/scripted_services.h"
#include "traffic/cars/traffic.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

class FirstJourney : public EngineTest
{
protected:
    // As soon as the button can be reached; false where it never can.
    bool Press(const char* button)
    {
        for (float most = 30; most > 0; most -= FrameTime, Frames(1))
            if (FindObject(button) && ui::ObstacleTo(button).empty() && ui::Press(button)) return true;
        return false;
    }
    void SetOff()
    {
        ASSERT_TRUE(Press("/Intro/Panel/Start"));
        ASSERT_TRUE(Press("SeatBelt"));
        ASSERT_TRUE(Press("StartEngine"));
        for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy(); // nobody holds the test up
        if (scenes::IsLoaded("Peds")) scenes::Unload("Peds");
        Frames(2);
    }
    // The first press hurries the stars. One that follows at once belongs to it.
    void GoOn()
    {
        ASSERT_TRUE(Press("Continue"));
        Frames(10);
        ASSERT_TRUE(ui::IsShown(*FindObject("/Result/Panel/Earned")));
        ASSERT_TRUE(Press("Continue"));
        Seconds(0.7f);
        ASSERT_TRUE(FindObject("/Result/Panel/Earned")) << "he has seen nothing yet";
        ASSERT_TRUE(Press("Continue"));
    }
    void ExpectWon(int lesson)
    {
        SCOPED_TRACE(lesson);
        EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose);
        EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 3);
        EXPECT_EQ(KRVGameConstants::LastPlayedLevelNo, lesson);
    }

    ScriptedServices services;
};

}

TEST_F(FirstJourney, LeadsFromTheLoadingBarThroughThreeLessonsToTheFourth)
{
    net::SetOnline(false); // without adverts
    scenes::Load("Boot");
    ASSERT_TRUE(Press("/Title/Anywhere"));
    ASSERT_TRUE(Press("OkButton"));
    ASSERT_TRUE(Press("LetsPlay"));
    SetOff();
    for (FirstStreetDriver driver; driver.Drive();) Frames(1);
    ExpectWon(1);
    for (const int lesson : {2, 3})
    {
        GoOn();
        SetOff();
        LessonDriver driver;
        for (float most = 200; most > 0 && driver.Drive(); most -= FrameTime) Frames(1);
        Frames(3);
        ExpectWon(lesson);
    }
    GoOn();
    net::SetOnline(true); // which the fourth lesson asks for
    ASSERT_TRUE(Press("/Result/Next"));
    ASSERT_TRUE(Press("/Intro/Panel/Start"));
    EXPECT_TRUE(scenes::IsLoaded("Level_4"));
}

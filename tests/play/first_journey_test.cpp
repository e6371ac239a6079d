// The first quarter of an hour of a new player, from the first start to the fourth lesson, all of it driven.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"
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
    // The first street has no lanes: along its right side at the pace of a learner, who lets the family cross.
    void DriveStraightOn()
    {
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        std::vector<Newcomer::Point> way;
        const float bay = FindObject("/Goals/Bay")->Position().z, from = car.Owner().Position().z;
        for (float z = from; z < bay + 8; z += 1.5f) way.push_back({{2, z}, Clamp((bay - z) * 2.5f, 6.0f, 22.0f)});
        Newcomer driver(car, way);
        driver.delay = 3;
        const float usual = driver.most;
        for (float most = 60; most > 0 && scenes::IsLoaded("Suburb"); most -= FrameTime, Frames(1))
        {
            const float z = car.Owner().Position().z;
            const bool mustWait = z > 46 && z < 54 && FindObject("/Crossing/Line")->IsActive();
            driver.most = mustWait || z > bay - 0.8f ? 0 : usual;
            driver.Drive();
        }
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
    DriveStraightOn();
    ExpectWon(1);
    for (const int lesson : {2, 3})
    {
        ASSERT_TRUE(Press("Continue"));
        SetOff();
        LessonDriver driver;
        for (float most = 200; most > 0 && driver.Drive(); most -= FrameTime) Frames(1);
        Frames(3);
        ExpectWon(lesson);
    }
    ASSERT_TRUE(Press("Continue"));
    net::SetOnline(true); // which the fourth lesson asks for
    ASSERT_TRUE(Press("/Result/Next"));
    ASSERT_TRUE(Press("/Intro/Panel/Start"));
    EXPECT_TRUE(scenes::IsLoaded("Level_4"));
}

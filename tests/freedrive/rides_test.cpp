// Rides of the free drive, driven with the player's keys through the city.

#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "engine/ui/interface.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "freedrive/rides/mission_screens.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"

namespace
{

using namespace KRVGameConstants;

class PlainScreens : public MissionScreens
{
    COMPONENT(PlainScreens)

public:
    std::function<void(bool)> answer;
    bool isPaid = false;

    void ShowIntro(const ParkingSpotEnterData&, const GameRewardData&, std::function<void(bool)> introAction) override
    {
        answer = std::move(introAction);
        MissionVariables::ActualFareAmount = 240;
        FreeDriveGameManager::Instance()->StartNavigation();
    }
    void ShowRewards() override { isPaid = true; }
};
SCENE_FIELDS(PlainScreens)

class Rides : public EngineTest
{
protected:
    void Begin()
    {
        scenes::Load("Level_201");
        Seconds(0.1f);
        ASSERT_TRUE(
            WaitUntil([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        Press("Return");
        ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        for (const char* key : {"G", "X"}) Press(key);
        screens = &CreateObject("Screens").Add<PlainScreens>();
    }
    void Press(const char* key)
    {
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }
    bool WaitUntil(const std::function<bool()>& isSo, float most = 20)
    {
        for (; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
    bool DriveTo(const ParkingSpot& spot, const std::function<bool()>& hasArrived)
    {
        LessonDriver driver({.bay = std::pair(spot.Owner().Position(), spot.carSpawnPoint->Rotation())});
        float time = 0;
        for (; time < 300 && !hasArrived() && driver.Drive(); time += FrameTime) Frames(1);
        where = driver.Tell();
        return hasArrived();
    }

    PlainScreens* screens = nullptr;
    std::string where;
};

TEST_F(Rides, BeginWhereSomebodyWaits)
{
    Begin();
    auto& places = *FreeDrivePointManager::Instance();
    const auto first = places.GetClosestPickupPoint({-147, 0, -338});
    ASSERT_TRUE(DriveTo(*first, [&] { return bool(screens->answer); })) << first->Owner().name << where;
    screens->answer(true);
    ASSERT_TRUE(WaitUntil([] { return GamePlayManager::Instance()->myCar->activeControl; }));
    EXPECT_TRUE(places.DropPoint);
    EXPECT_TRUE(MissionManager::Instance()->IsMissionActive());
}

}

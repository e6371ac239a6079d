// Rides of the free drive, with the player's keys through people and cars: he stops where somebody waves, and takes him along.

#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/ui/interface.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"

namespace
{

using KRVGameConstants::rewardCoins;

class Rides : public EngineTest
{
protected:
    static constexpr const char *Offer = "/Screens/Ride/Intro/Panel", *Reward = "/Screens/Ride/Rewards/Panel",
                                *Lost = "/Screens/RideLost/Dialog", *Pedal = "/HUD/Controls/LeftHand/Accelerator";

    void Begin()
    {
        scenes::Load("Level_201");
        Seconds(0.1f);
        ASSERT_TRUE(
            WaitUntil([] { return IsThere("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        Press("Return");
        ASSERT_TRUE(WaitFor(Pedal));
        for (const char* key : {"G", "X"}) Press(key); // belt, engine
    }
    static bool IsThere(const char* element) { return FindObject(element) && ui::IsShown(*FindObject(element)); }
    bool WaitFor(const char* element)
    {
        return WaitUntil([=] { return IsThere(element); });
    }
    bool WaitUntil(const std::function<bool()>& isSo)
    {
        for (float most = 20; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
    void Press(const char* key)
    {
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }

    // Into the bay and to a stop, until something is to be answered.
    void DriveTo(const ParkingSpot& spot, const char* question)
    {
        LessonDriver driver({.bay = std::pair(spot.Owner().Position(), spot.carSpawnPoint->Rotation())});
        for (float time = 0; time < 400 && !IsAsked() && driver.Drive(); time += FrameTime) Frames(1);
        Frames(2);
        ASSERT_TRUE(WaitFor(question)) << spot.Owner().name << " " << driver.Tell();
    }
    static bool IsAsked()
    {
        const auto isOpen = [](const char* panel) { return FindObject(panel) && FindObject(panel)->IsActive(); };
        return isOpen(Offer) || isOpen(Lost) || !GamePlayManager::Instance()->myCar->activeControl;
    }
    static VehicleControl& Car() { return *GamePlayManager::Instance()->myCar; }
    static FreeDrivePointManager& AllPlaces() { return *FreeDrivePointManager::Instance(); }
    static int Marked()
    {
        return static_cast<int>(std::ranges::count_if(AllPlaces().ParkingSpotList,
                                                      [](const auto& spot) { return spot->Renderer->IsActive(); }));
    }
};

TEST_F(Rides, FollowEachOther)
{
    const int rides = std::getenv("SAMPLE_OF_DAY") ? 2 : 10;
    Begin();
    DriveTo(*AllPlaces().GetClosestPickupPoint({-147, 0, -338}), Offer);
    std::set<std::string> told;
    for (int ride = 0; ride < rides; ++ride)
    {
        ASSERT_TRUE(WaitFor(Offer)) << ride;
        EXPECT_FALSE(Car().activeControl);
        EXPECT_FALSE(IsThere(Pedal));
        EXPECT_TRUE(WaitUntil([] { return IsThere("/Screens/Ride/Intro/Panel/Accept"); }));
        if (ride == 1)
        {
            const auto here = AllPlaces().PickUpPoint;
            Press("Escape");
            Seconds(3);
            EXPECT_FALSE(IsThere(Offer)) << "he has said no";
            EXPECT_TRUE(IsThere(Pedal));
            DriveTo(*AllPlaces().GetClosestPickupPoint(here->Owner().Position(), here), Offer);
        }
        Press("Return");
        ASSERT_TRUE(WaitFor(Pedal)) << ride;
        EXPECT_EQ(Marked(), 1);
        EXPECT_EQ(Car().accelFwd + Car().accelBack, 0) << "nobody presses a pedal";
        const auto from = AllPlaces().PickUpPoint, goal = AllPlaces().DropPoint;
        told.insert(from->Owner().name + " " + goal->Owner().name);

        DriveTo(*goal, Reward);
        const int fare = MissionVariables::ActualFareAmount, hits = MissionVariables::damageCount;
        EXPECT_EQ(rewardCoins, std::max(fare - hits * MissionVariables::DeductAmount, 0));
        EXPECT_FALSE(MissionManager::Instance()->IsMissionActive());
        fmt::print("{} {} to {}: fare {}, hits {}\n", ride, from->Owner().name, goal->Owner().name, fare, hits);
        Press("Return");
    }
    EXPECT_EQ(std::ssize(told), rides) << "never the same ride";
}

}

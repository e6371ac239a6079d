// What collisions cost the player, in a level that the test keeps.

#include "vehicle/driving/custom_player_controller.h"

#include "core/open_screens.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "engine/physics/collider.h"
#include "support/running_level.h"

using namespace engine;

namespace
{

class DamageTest : public EngineTest
{
protected:
    DamageTest()
    {
        KRVGameConstants::gameMode = GameMode::Night; // the first lessons of the campus spare the car
        car.Add<RigidBody>().useGravity = false;
        car.Add<BoxCollider>();
        car.Add<VehicleControl>().carSetting.hitGround.emplace_back();
        player = &car.Add<CustomPlayerController>();
        level.currentGameState = AllGameStates::INGAME;
        level.currentDamage = level.maxDamage = 3;
        Frames(2);
    }

    // What the driver hears of a crash, and the health that it leaves.
    std::string Hit(const char* tag = "ai", float pause = 1.1f, float speed = 4)
    {
        hud.told.clear();
        player->myVehicle->myRigidbody->SetVelocity({0, 0, speed});
        Object& other = CreateObject("Box", &CreateObject("Middle", &CreateObject("Top")));
        other.tag = tag;
        other.SetPosition({0, 0, 0.9f});
        other.Add<BoxCollider>();
        Frames(4);
        hidden = !other.Parent()->Parent()->IsSwitchedOn() ? 2 : !other.IsSwitchedOn() ? 0 : -1;
        Destroy(&other.Root());
        car.SetPosition({});
        player->myVehicle->myRigidbody->SetVelocity({});
        Seconds(pause);
        return hud.told + std::to_string(level.currentDamage);
    }

    Object& car = CreateObject("Car");
    CustomPlayerController* player;
    RunningLevel& level = CreateObject("Level").Add<RunningLevel>();
    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
    int hidden = -1; // how far above the collider the object stood that disappeared
};

}

TEST_F(DamageTest, EachHitCostsHealthUntilTheDriveIsLost)
{
    EXPECT_EQ(Hit(), "YOU HIT SOMETHING. WHEN THE BAR AT THE TOP IS EMPTY, YOUR CAR GIVES UP. 2");
    EXPECT_TRUE(level.gotHitwithAi);
    EXPECT_EQ(Hit(), "ONE MORE CRASH, AND YOUR CAR GIVES UP. 1");
    EXPECT_EQ(level.currentGameState, AllGameStates::INGAME);
    EXPECT_EQ(Hit(), "0");
    EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE);
}

TEST_F(DamageTest, EverySecondHitIsFreeWhereTheStudioSaysSo)
{
    KRVGameConstants::IsInGameDoubleDamageOn = 1;
    EXPECT_EQ(Hit(), "3");
    EXPECT_EQ(Hit(), "YOU HIT SOMETHING. WHEN THE BAR AT THE TOP IS EMPTY, YOUR CAR GIVES UP. 2");
    EXPECT_EQ(Hit(), "2");
    EXPECT_EQ(Hit(), "1");
    EXPECT_EQ(Hit(), "ONE MORE CRASH, AND YOUR CAR GIVES UP. 1");
    EXPECT_EQ(Hit(), "0");
}

TEST_F(DamageTest, TheContactsOfOneCrashCountOnce)
{
    Hit("ai", 0.3f);
    Hit("ai", 0.4f); // the same crash
    EXPECT_EQ(level.currentDamage, 2);
    Hit("ai", 0.8f); // another, but too soon after a loss
    EXPECT_EQ(level.currentDamage, 2);
    Hit();
    EXPECT_EQ(level.currentDamage, 1);
}

TEST_F(DamageTest, GroundPausesAndPopupsAreNoCrash)
{
    Hit("street");
    level.currentGameState = AllGameStates::PAUSED;
    Hit();
    level.currentGameState = AllGameStates::INGAME;
    OpenScreens::Add(GameScreen::SafePopup, level);
    Hit();
    OpenScreens::latest = {};
    EXPECT_EQ(level.currentDamage, 3);
    level.ignoredRule = true;
    Hit();
    EXPECT_EQ(level.currentDamage, 2);
    EXPECT_FALSE(level.ignoredRule);
}

TEST_F(DamageTest, ANudgeAtWalkingPaceCostsNothing)
{
    EXPECT_EQ(Hit("", 1.1f, 1.5f), "3");
    EXPECT_EQ(Hit("", 1.1f, 3), "YOU HIT SOMETHING. WHEN THE BAR AT THE TOP IS EMPTY, YOUR CAR GIVES UP. 2");
    EXPECT_EQ(Hit("Trains", 1.1f, 1.5f), "0"); // however slowly
}

TEST_F(DamageTest, PeopleAndTrainsEndTheDriveAtOnce)
{
    struct Case
    {
        const char* tag;
        int hidden;
        const bool& flag;
    };
    for (const auto& [tag, above, flag] :
         {Case{"Pedestrian", 0, KRVGameConstants::driveResult.gameOverByPedestrian},
          Case{"Pedestrian_mobile", 2, KRVGameConstants::driveResult.gameOverByPedestrian},
          Case{"Trains", 2, KRVGameConstants::driveResult.gameOverByTrains}})
    {
        level.currentDamage = 3;
        level.currentGameState = AllGameStates::INGAME;
        player->readyToCollide = player->canTakeDamage = true;
        drive::Revived();
        Hit(tag);
        EXPECT_TRUE(flag) << tag;
        EXPECT_EQ(hidden, above) << tag;
        EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE) << tag;
    }
}

TEST_F(DamageTest, WhoeverWalksIntoTheCarIsNotHit)
{
    for (const float speed : {0.0f, 1.8f})
    {
        EXPECT_EQ(Hit("Pedestrian", 1.1f, speed), "3");
        EXPECT_EQ(hidden, -1);
        EXPECT_EQ(level.currentGameState, AllGameStates::INGAME);
    }
}

TEST_F(DamageTest, ScrapingAlongACarIsOneCrash)
{
    Object& other = CreateObject("Box");
    other.SetPosition({0, 0, 0.9f});
    other.Add<BoxCollider>();
    for (int i = 0; i < 5; ++i) // away from it, and gently back
    {
        car.SetPosition({0, 0, -0.5f});
        player->myVehicle->myRigidbody->SetVelocity({});
        Seconds(0.8f);
        player->myVehicle->myRigidbody->SetVelocity({0, 0, i % 4 == 0 ? 4 : 1});
        Seconds(1.1f);
        EXPECT_EQ(level.currentDamage, i < 4 ? 2 : 1);
    }
}

TEST_F(DamageTest, WhoeverStandsIsNotToBlameForWhoDrivesIntoHim)
{
    Object& other = CreateObject("Van");
    other.tag = "ai";
    other.SetPosition({0, 0, 4});
    other.Add<BoxCollider>();
    auto& van = other.Add<RigidBody>();
    van.useGravity = false;
    van.mass = 5000;
    van.SetVelocity({0, 0, -8});
    Object& wall = CreateObject("Wall");
    wall.SetPosition({0, 0, -4});
    wall.Add<BoxCollider>();
    Seconds(1);
    EXPECT_LT(car.Position().z, -1) << "pushed away, into the wall";
    EXPECT_EQ(hud.told + std::to_string(level.currentDamage), "3");
    other.Destroy();
    wall.Destroy();
    Seconds(2);
    car.SetPosition({});
    EXPECT_EQ(Hit(), "YOU HIT SOMETHING. WHEN THE BAR AT THE TOP IS EMPTY, YOUR CAR GIVES UP. 2") << "then he drove";
}

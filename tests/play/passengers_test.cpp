// Whoever rides along in a lesson gets out where it ends, before the result.

#include "core/state/drive_result.h"
#include "core/state/run.h"
#include "play/level/game_play_manager.h"
#include "support/started_level.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/characters/vehicle_character_settings.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

class PassengersTest : public StartedLevel
{
protected:
    void Begin()
    {
        ASSERT_NO_FATAL_FAILURE(StartLevel("Level_56"));
        Seconds(2);
        level = *GamePlayManager::Instance();
        goal = level->allParkings.back()->Owner();
        passenger = VehicleCharacterSettings::Instance()->_characterManager->Characters.back()->Owner();
    }
    void PassAllBeforeGoal()
    {
        for (int i = 0; i + 1 < level->numberOfParkings; ++i) level->Parked(i, {}, true);
    }
    void StopAtGoal()
    {
        level->myCar->Owner().SetPlace(goal->Position() + Up * 0.3f, goal->Rotation());
        level->myCar->myRigidbody->SetVelocity({0, 0, 0});
        Seconds(1);
    }
    Vector3 PassengerPlace() const { return level->myCar->Owner().ToLocal(passenger->Position()); }
    static bool HasResult() { return scenes::Active()->name == "InterimScreen"; }

    Ref<GamePlayManager> level;
    Ref<Object> goal, passenger;
};

}

TEST_F(PassengersTest, GetOutOnThePavementBeforeTheResultAlsoTheSecondTime)
{
    for (const char* source : {"level_select", "replay_win"})
    {
        SCOPED_TRACE(source);
        KRVGameConstants::levelFromSource = source;
        ASSERT_NO_FATAL_FAILURE(Begin());
        StopAtGoal(); // by a way that the lesson doesn't count
        EXPECT_TRUE(level->IsUndecided());
        EXPECT_TRUE(level->myCar->activeControl);
        PassAllBeforeGoal();
        StopAtGoal();
        EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose);
        float widest = 0, time = 0;
        for (; time < 10 && !HasResult(); time += FrameTime)
        {
            widest = std::max(widest, PassengerPlace().x);
            Frames(1);
        }
        EXPECT_GT(widest, 2.5f);
        EXPECT_LT(time, 5);
    }
}

TEST_F(PassengersTest, HoldUpNobodyWhoWantsToGoOn)
{
    ASSERT_NO_FATAL_FAILURE(Begin());
    PassAllBeforeGoal();
    StopAtGoal();
    Seconds(1);
    EXPECT_FALSE(HasResult());
    Press("Return");
    EXPECT_TRUE(HasResult());
}

#include "play/level/leisure_drive.h"

#include "core/state/cars.h"
#include "core/state/progress.h"
#include "engine/audio/audio.h"
#include "engine/physics/collider.h"
#include "engine/ui/interface.h"
#include "framework/items/level_manager.h"
#include "support/engine_test.h"
#include "vehicle/driving/custom_player_controller.h"
#include "vehicle/looks/cars.h"

using namespace engine;

TEST_F(EngineTest, ADriveForLeisureGoesOnAfterAnyCrash)
{
    KRVGameConstants::gameMode = GameMode::Night; // the first lessons of the campus spare the car
    Object& car = CreateObject("Car");
    car.Add<RigidBody>().useGravity = false;
    car.Add<BoxCollider>();
    auto& level = CreateObject("Level").Add<LeisureDrive>();
    level.myCar = car.Add<VehicleControl>();
    level.myCar->carSetting.hitGround.emplace_back();
    car.Add<CustomPlayerController>();
    Frames(2);
    for (int i = 0; i < 2; ++i)
    {
        Object& person = CreateObject("Somebody");
        person.tag = "Pedestrian";
        person.SetPosition({0, 0, 0.9f});
        person.Add<BoxCollider>();
        car.Get<RigidBody>()->SetVelocity({0, 0, 4});
        Frames(5);
        EXPECT_FALSE(person.IsActive()) << "the next one is hit too";
        EXPECT_EQ(level.currentGameState, AllGameStates::INGAME);
        car.Get<RigidBody>()->SetVelocity({});
        car.Get<RigidBody>()->SetAngularVelocity({});
        car.SetPlace({}, Vector3(0));
        Seconds(3.5f); // the car is spared for a moment
    }
}

TEST_F(EngineTest, TheCityIsDrivenInThePlayersOwnCar)
{
    for (const auto& [chosen, driven] :
         {std::pair{"hm_hbk_011", "hm_hbk_011"}, {"scrapped", KRVGameConstants::DefaultCar}})
    {
        KRVGameConstants::CurrentCar = chosen;
        scenes::Load("City");
        Seconds(2);
        const Object* car = FindObject("/Player");
        ASSERT_TRUE(car);
        EXPECT_EQ(car->Get<Cars>()->carName, driven);
        EXPECT_EQ(LevelController::Instance()->myCar, car->Get<VehicleControl>());
        const float before = car->Position().x;
        const int foot = ui::Hold("Accelerator");
        Seconds(2);
        ui::Release(foot);
        EXPECT_GT(car->Position().x, before + 2) << "the pedals are its own";
    }
}

TEST_F(EngineTest, NoEngineIsHeardInThePauseOfADriveForLeisure)
{
    for (const char* scene : {"Street", "TestTrack", "Passengers", "SeamlessCity", "TestRoom"})
    {
        SCOPED_TRACE(scene);
        scenes::Load(scene);
        Seconds(0.5f);
        const float road = mixer::Level("SFXVolume");
        EXPECT_GT(road, -20) << "the drive before was left in its pause";
        const auto isSilentInPause = [&] {
            LevelManager::Instance()->PauseLevel();
            Seconds(0.5f);
            return mixer::Level("SFXVolume") < road - 20;
        };
        EXPECT_TRUE(isSilentInPause());
        EXPECT_TRUE(ui::Press("Resume"));
        Seconds(0.5f);
        EXPECT_EQ(mixer::Level("SFXVolume"), road);
        EXPECT_TRUE(isSilentInPause());
    }
}

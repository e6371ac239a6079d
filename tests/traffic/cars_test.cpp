#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "older/traffic/ai_controller.h"
#include "older/traffic/ai_customize_switch.h"
#include "older/traffic/smart_ai_car_follow_signs.h"
#include "older/traffic/ts_ai_behaviour.h"
#include "races/ai_stats.h"
#include "races/ikdai_stopper.h"
#include "races/multiplayer_ai_spawner.h"
#include "traffic/cars/ai_behaviour.h"
#include "traffic/cars/ai_color_switch.h"
#include "traffic/cars/traffic_switches.h"
#include "traffic/driving/car_look.h"
#include "traffic/small_town.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

// In East Street, which leads south: cars there keep to its western side.
class SceneCarTest : public SmallTownTest
{
protected:
    SceneCarTest()
        : SmallTownTest(R"(
            {"name": "Ambulance", "template": "Cars/TrafficVan", "position": [198, 0, 150], "rotation": [0, 180, 0],
             "components": [{"type": "SmartAICar"}],
             "children": [
                {"name": "Wake", "components": [{"type": "BoxCollider", "isTrigger": true, "size": [12, 4, 60]}, {"type": "AIBehaviour"}]},
                {"name": "Front", "components": [{"type": "BoxCollider", "isTrigger": true, "center": [0, 1, 6], "size": [2, 2, 6]},
                    {"type": "AIBehaviour", "isFrontDetector": true, "isEmergencyVehicle": true}]}]},
            {"name": "Sign", "position": [198, 1, 80], "rotation": [0, 90, 0],
             "components": [{"type": "BoxCollider", "isTrigger": true, "size": [3, 3, 6]}, {"type": "SmartAICarFollowSigns"}]})")
    {
    }

    // Somebody's car, as zones know it.
    Object& Visitor(Vector3 place)
    {
        Object& car = CreateObject("Visitor");
        car.tag = "Car";
        car.SetPosition(place);
        car.Add<RigidBody>().isKinematic = true;
        car.Add<BoxCollider>().isTrigger = true;
        return car;
    }

    SmartAICar& car = *FindObject("/Ambulance")->Get<SmartAICar>();
    float Z() const { return car.Owner().Position().z; }
};

TEST_F(SceneCarTest, SleepsUntilSomebodyComesAndStandsForEachReasonUntilItIsGone)
{
    Seconds(3);
    const float asleep = Z();
    Seconds(2);
    EXPECT_NEAR(Z(), asleep, 0.01f);

    // The visitor stands right before it, and within both of its zones.
    Object& visitor = Visitor({198, 1, asleep - 6});
    Seconds(2);
    EXPECT_TRUE(car.isActive);
    EXPECT_NEAR(Z(), asleep, 0.01f) << "awake, but behind somebody";
    visitor.Destroy();
    Seconds(4);
    EXPECT_LT(Z(), asleep - 5) << "his car is gone, and with it the reason";

    // The sign stops it, and lets it go when it is switched off.
    Seconds(15);
    EXPECT_TRUE(car.IsHeld());
    EXPECT_GT(Z(), 70);
    const float atSign = Z();
    FindObject("/Sign")->SetActive(false);
    Seconds(3);
    EXPECT_LT(Z(), atSign - 3);

    car.ResetCar();
    Seconds(0.1f);
    EXPECT_NEAR(Z(), 150, 3);
}

TEST_F(SceneCarTest, IsInNobodysWayWhileItIsHidden)
{
    const auto count = [] {
        const auto& cars = CityDrivers::Get().Drivers()->cars;
        return std::ranges::count_if(cars, [](const traffic::Driver& one) { return one.lane != city::None; });
    };
    Seconds(1);
    const auto all = count();
    car.Owner().SetActive(false);
    Seconds(1);
    EXPECT_EQ(count(), all - 1);
    const float hidden = Z();
    car.Owner().SetActive(true);
    Seconds(1);
    EXPECT_EQ(count(), all);
    EXPECT_NEAR(Z(), hidden, 2);
}

TEST_F(SceneCarTest, StopsForAThingInTheStreetAndGoesRoundItWhereItMay)
{
    Object& rock = CreateObject("Rock");
    rock.SetPosition({198, 0, 120});
    rock.Add<BoxCollider>().size = Vector3(2);
    auto& obstacle = rock.Add<RoadObstacle>();
    obstacle.canBePassed = false;
    Visitor({202, 1, 150}); // beside it: it wakes up
    Seconds(20);
    EXPECT_GT(Z(), 122);
    EXPECT_LT(Z(), 135);
    obstacle.canBePassed = true;
    Seconds(15);
    EXPECT_LT(Z(), 115);
}

class HitTest : public SmallTownTest
{
protected:
    HitTest()
        : SmallTownTest(R"(
            {"name": "GamePlay", "components": [{"type": "LeisureDrive", "myCar": "/Player"}]},
            {"name": "Player", "template": "CarsPrefab/hm_hbk_011", "position": [198, 0.05, 150], "rotation": [0, 180, 0]},
            {"name": "Other", "template": "Cars/TrafficSedan", "position": [198, 0, 130], "rotation": [0, 180, 0],
             "components": [{"type": "TSSimpleCar", "enabled": false}]},
            {"name": "Behind", "template": "Cars/TrafficVan", "position": [198, 0, 175], "rotation": [0, 180, 0],
             "components": [{"type": "TSSimpleCar"}]})")
    {
    }
};

TEST_F(HitTest, CostsThePlayerHealthWhileOthersWaitBehindHim)
{
    LevelController& level = *LevelController::Instance();
    const int health = level.currentDamage;
    Seconds(6);
    const float player = level.myCar->Owner().Position().z, behind = FindObject("/Behind")->Position().z;
    EXPECT_NEAR(player, 150, 1);
    EXPECT_GT(behind - player, 4.6f);
    EXPECT_LT(behind - player, 13) << "with room to drive round him";
    EXPECT_EQ(level.currentDamage, health);

    auto& other = *FindObject("/Other")->Get<TSSimpleCar>();
    other.Hold(level); // stands there, and feels what drives into it
    other.SetEnabled(true);
    const auto& look = *other.Owner().GetInChildren<CarLook>();
    level.myCar->activeControl = true;
    level.myCar->CarAccelForward(1);
    bool hasBlinked = false, hasHonked = false;
    for (float now = 0; now < 5; now += FrameTime)
    {
        Frames(1);
        hasBlinked |= look.leftBlinkers->IsSwitchedOn() && look.rightBlinkers->IsSwitchedOn();
        hasHonked |= look.horn->IsPlaying();
    }
    EXPECT_TRUE(hasBlinked && hasHonked) << "whoever was hit";
    EXPECT_LT(level.currentDamage, health);
    EXPECT_TRUE(level.gotHitwithAi);
    EXPECT_NEAR(FindObject("/Other")->Position().z, 130, 1);
}

TEST(PathCar, SpeedsUpSteersAndBrakesInBends)
{
    Runtime runtime;
    Object& path = CreateObject("Path");
    for (const Vector3& corner : {Vector3(0, 0, 0), Vector3(0, 0, 100), Vector3(40, 0, 100), Vector3(40, 0, 0)})
        CreateObject("Corner", &path).SetLocalPosition(corner);
    Object& object = CreateObject("Car");
    auto& mover = object.Add<PathMover>();
    mover.path = &path.Add<WaypointsContainer>();
    auto& driver = object.Add<AIController>();
    driver.time = 8;
    Object& wheel = CreateObject("Wheel", &object);
    driver.wheels = {&wheel};
    runtime.Frame(0.02f);
    runtime.Frame(0.02f);
    EXPECT_NEAR(mover.time, 240, 1) << "slowly at first";
    float most = 0, slowest = 0;
    for (int i = 0; i < 1500; ++i)
    {
        runtime.Frame(0.02f);
        if (i < 700) continue;
        most = std::max(most, std::abs(engine::DeltaAngle(0, wheel.LocalAngles().y)));
        slowest = std::max(slowest, mover.time);
    }
    EXPECT_GT(most, 10) << "the front wheels turn";
    EXPECT_LE(slowest, 24.1f) << "three times its fastest time";
    EXPECT_GT(slowest, 8.5f) << "slower in bends";
}

TEST(CarLooks, ColoursBelongToOneCopyAndTheLastPaintToNobody)
{
    Runtime runtime;
    const auto model = Model::Box(Vector3(1), Color());
    auto make = [&] {
        Object& car = CreateObject("Car");
        car.Add<MeshRenderer>().model = model.get();
        return &car;
    };
    Object &first = *make(), &second = *make();
    MaterialSwitch tint;
    tint.meshRenderer = first.Get<MeshRenderer>();
    tint.ChangeColor({1, 0.5f, 0, 1});
    tint.ChangeHue({0.5f, 1, 1, 1});
    tint.ChangeHue({0.5f, 1, 1, 1});
    EXPECT_EQ(first.Get<MeshRenderer>()->SharedMaterial()->color, (Color{0.5f, 0.5f, 0, 1})) << "a hue doesn't add up";
    EXPECT_EQ(second.Get<MeshRenderer>()->SharedMaterial()->color, Color());

    std::vector<Ref<Material>> paints;
    for (int i = 0; i < 3; ++i) paints.push_back(Material().Copy());
    auto& colors = second.Add<AiColorSwitch>();
    colors.body = second.Get<MeshRenderer>();
    colors.SwitchColor(0); // without paints nothing happens
    colors.myMaterials = paints;
    EXPECT_EQ(colors.ColorCount(), 2);
    colors.SwitchColor(1);
    EXPECT_EQ(second.Get<MeshRenderer>()->SharedMaterial(), paints[1]);
}

class OpponentTest : public SmallTownTest
{
protected:
    OpponentTest()
        : SmallTownTest(R"(
            {"name": "Route", "components": [{"type": "WaypointsContainer"}], "children": [
                {"position": [100, 0, 198]}, {"position": [198, 0, 100]}, {"position": [100, 0, 2]}]},
            {"name": "Stop", "position": [60, 1, 198],
             "components": [{"type": "BoxCollider", "isTrigger": true, "size": [2, 2, 3]}, {"type": "MultiplayerAICarFollowSigns"}]},
            {"name": "Finish", "position": [198, 1, 60],
             "components": [{"type": "BoxCollider", "isTrigger": true, "size": [3, 2, 2]},
                            {"type": "MultiplayerAICarFollowSpeedLimit", "isEndPoint": true}]})")
    {
    }
};

TEST_F(OpponentTest, ObeysTheSignsOfHisRouteAndEarnsForEach)
{
    using namespace KRVGameConstants;
    OpponentCarPrefab = resources::Load<Object>("RaceMode/ts_spt_013");
    EXPECT_EQ(OpponentCar(), "ts_spt_013");
    drive::Begin();
    levelStartTime = time::Now();
    Object& start = CreateObject("Start");
    start.SetPlace({20, 0, 198}, Vector3(0, 90, 0));
    auto& spawner = start.Add<MultiplayerAISpawner>();
    spawner.Multiplayer_AIRoute = FindObject("/Route")->Get<WaypointsContainer>();
    spawner.AIWearingSeatBelt = true;
    Frames(4);
    ASSERT_TRUE(spawner.SpawnedAICar);
    ASSERT_TRUE(AIStats::Instance());
    EXPECT_EQ(AIStats::Instance()->AIText->text, "INSTRUCTOR");
    EXPECT_EQ(driveResult.AIRulesFollowed, 1) << "his belt";

    const OpponentDriver& opponent = *spawner.SpawnedAICar;
    float stood = 0;
    for (int i = 0; i < 4000 && driveResult.AIRulesFollowed < 3; ++i)
    {
        Frames(1);
        if (opponent.IsHeld()) stood += FrameTime;
    }
    EXPECT_NEAR(stood, 3, 0.2f) << "at the stop sign";
    EXPECT_EQ(driveResult.AIRulesFollowed, 3) << "the sign and the finish";
    EXPECT_NEAR(std::chrono::duration<double>(driveResult.AIFinishTime).count(), time::Now() - levelStartTime, 0.1)
        << "since the race began";
    EXPECT_FALSE(opponent.settings.resetWhenStuck);
    Frames(2);
    EXPECT_TRUE(opponent.Owner().GetInChildren<AutoTransparent>())
        << "he is no longer in the way of the player's sight";

    AIStats::Instance()->SetCurrentHealth(-1);
    EXPECT_EQ(AIStats::Instance()->CurrentHealth(), 0);
    Seconds(6);
    EXPECT_EQ(opponent.Driver()->speed, 0) << "a wreck stands";
    OpponentCarPrefab = nullptr;
}

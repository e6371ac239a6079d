// Things beside the road that wait for the player's car.

#include "engine/render/camera.h"
#include "rules/scenery/animator_starters.h"
#include "rules/scenery/effects.h"
#include "rules/scenery/moving_things.h"
#include "rules/scenery/walkers.h"
#include "support/engine_test.h"

namespace
{

class SceneryTest : public EngineTest
{
protected:
    static Object& Place(const char* name, Vector3 at = {})
    {
        return Instantiate(*resources::Load<Object>(name), at, Vector3(0));
    }
    // Straight on over 60 m.
    void Drive(const std::function<void(float)>& look = [](float) {})
    {
        for (float z = -30; z < 30; z += 0.3f, Frames(1))
        {
            car.SetPosition({0, 1, z});
            look(z);
        }
        Frames(2);
    }

    Object& car = []() -> Object& {
        Object& object = CreateObject("Car");
        object.tag = "Car";
        object.SetPosition({0, 1, -30});
        object.Add<RigidBody>().isKinematic = true;
        object.Add<BoxCollider>().isTrigger = true;
        return object;
    }();
};

}

TEST_F(SceneryTest, ABarrierIsOpenWhereTheCarIsAndClosedBehindIt)
{
    Object& gate = Place("Props/AutomaticGate");
    const Object& arm = *gate.Find("Gate/Arm");
    float turned = 0;
    Drive([&](float z) { turned = std::abs(z) < 0.2f ? std::abs(DeltaAngle(0, arm.LocalAngles().z)) : turned; });
    EXPECT_GT(turned, 60);
    Seconds(1);
    EXPECT_NEAR(DeltaAngle(0, arm.LocalAngles().z), 0, 1);
}

TEST_F(SceneryTest, SwingingGatesOpenOnce)
{
    Object& gates = Place("Props/SwingingGates");
    for (int times = 0; times < 2; ++times)
    {
        Drive();
        Seconds(2);
        EXPECT_NEAR(DeltaAngle(0, gates.Find("Right/Wing")->LocalAngles().y), 85, 1);
        EXPECT_NEAR(DeltaAngle(0, gates.Find("Left/Wing")->LocalAngles().y), -85, 1);
    }
}

TEST_F(SceneryTest, ARockFallsOnlyForThePlayer)
{
    Object& rock = Place("Props/FallingRock", {6, 8, 0});
    car.tag = "ai";
    Drive();
    EXPECT_FLOAT_EQ(rock.Position().y, 8);
    car.tag = "Car";
    Drive();
    EXPECT_LT(rock.Position().y, 6);
}

TEST_F(SceneryTest, AKeyIsFoundOnceAndForAll)
{
    const auto place = [&] { return Ref<Object>(Place("Items/RoadKey", {0, 1, 0})); };
    const Ref<Object> key = place();
    Frames(2);
    EXPECT_TRUE(key);
    Drive();
    EXPECT_FALSE(key);
    const Ref<Object> again = place();
    Frames(2);
    EXPECT_FALSE(again);
}

TEST_F(SceneryTest, ChanceChoosesWhatStandsThere)
{
    std::set<std::string> cars;
    std::set<int> things;
    for (int i = 0; i < 40; ++i)
    {
        Object &parked = Place("Cars/ParkedAny"), &left = Place("Props/LeftBehind");
        Frames(2);
        cars.insert(parked.Get<GenerateRandomCars>()->myCar->name);
        things.insert(static_cast<int>(std::ranges::count_if(left.Children(), &Object::IsActive)));
        parked.Destroy(), left.Destroy();
    }
    EXPECT_GT(cars.size(), 4u);
    EXPECT_TRUE(things.contains(0) && things.contains(1) && things.contains(2));
}

TEST_F(SceneryTest, TrainsAndBridgesBeginToMoveAsTheCarComes)
{
    const auto place = [&]<class T>(std::vector<Ref<Animator>> T::*list) -> Animator& {
        Object& zone = CreateObject("Zone");
        zone.Add<BoxCollider>().isTrigger = true;
        Animator& moves = CreateObject("Moves").Add<Animator>();
        moves.SetEnabled(false);
        (zone.Add<T>().*list).push_back(moves);
        return moves;
    };
    const Animator* all[] = {&place(&Train_Trigger::allTrainAnimators),
                             &place(&FallingRocks_Trigger::allFallingRocksAnimators),
                             &place(&OpenBridge_Trigger::allBridgeAnimators)};
    car.tag = "ai";
    Drive();
    for (const Animator* one : all) EXPECT_FALSE(one->IsEnabled());
    car.tag = "Car";
    Drive();
    for (const Animator* one : all) EXPECT_TRUE(one->IsEnabled());
}

TEST_F(SceneryTest, TheCitysBridgeOpensAtEachTry)
{
    const Object& leaf = *Place("Props/Drawbridge", {20, 0, 0}).Find("Near");
    for (int tries = 0; tries < 2; ++tries)
    {
        Object& zone = CreateObject("Zone");
        zone.Add<BoxCollider>().isTrigger = true;
        zone.Add<OpenBridge_Trigger>();
        Frames(1);
        EXPECT_GT(leaf.Forward().z, 0.99f) << "down";
        Drive();
        Seconds(11);
        EXPECT_LT(leaf.Forward().z, 0.5f);
        zone.Destroy();
        Frames(1);
    }
}

TEST_F(SceneryTest, ABoardShowsItsFaceAndHidesWhileTheCarIsThere)
{
    Object& sign = Place("Props/TurningSign");
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    eye.SetPosition({20, 5, 0});
    bool isHidden = false;
    Drive([&](float z) { isHidden |= z > -1 && z < 1 && !sign.Find("Sign")->IsActive(); });
    EXPECT_TRUE(isHidden);
    EXPECT_TRUE(sign.Find("Sign")->IsActive());
    EXPECT_NEAR(sign.Angles().y, 90, 1);
}

TEST_F(SceneryTest, ABoardCrossesTheStreetForAnyCarAndStopsAtItsPost)
{
    Object& place = Place("Props/CrossingFigure", {0, 0, 20});
    Object& figure = *place.Find("Figure");
    const auto walks = [&] { return figure.Get<MoveForward>()->IsEnabled(); };
    Frames(2);
    EXPECT_FALSE(walks());
    car.tag = "ai";
    Drive();
    EXPECT_TRUE(walks());
    figure.SetPosition({-8.6f, 0, 20});
    Frames(3);
    EXPECT_FALSE(walks());
    EXPECT_FALSE(figure.Get<Animator>()->GetBool("walking"));
}

TEST_F(SceneryTest, ABicycleWaitsWhileTheCarIsCloseBehindIt)
{
    const MoveForward& bicycle = *Place("Props/RobotBicycle", {0, 0, 10}).Get<MoveForward>();
    std::string rides;
    Drive([&](float) {
        if (const char now = bicycle.IsEnabled() ? '+' : '-'; rides.empty() || rides.back() != now) rides += now;
    });
    EXPECT_EQ(rides, "+-+");
}

TEST_F(SceneryTest, ATruckTowsTheBrokenCarAway)
{
    Place("Roads/LongStreet", {0, 0, -40});
    Place("Roads/LongStreet", {0, 0, 60});
    Object& truck = Place("Cars/TowTruck", {2, 0, 20});
    Drive();
    Seconds(14);
    const Vector3 towed = truck.Find("Broken")->Position(), hook = truck.Find("Way/Truck/Hook")->Position();
    EXPECT_GT(towed.z, 50);
    EXPECT_NEAR(towed.x, 2, 0.8f);
    EXPECT_NEAR(hook.z - towed.z, 2, 1.2f) << "it hangs on the hook";
}

TEST_F(SceneryTest, AGhostIsSeenThroughWhileOneDrivesThroughIt)
{
    Object& ghost = Place("Cars/Ghost");
    std::string fades;
    Drive([&](float) {
        if (const char now = ghost.Get<AutoTransparent>() ? '+' : '-'; fades.empty() || fades.back() != now)
            fades += now;
    });
    EXPECT_EQ(fades, "-+-");
}

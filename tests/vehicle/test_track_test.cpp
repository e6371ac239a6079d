// Cars on the test track, as players drive them.

#include "engine/app/script.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "support/interface_test.h"
#include "support/newcomer.h"
#include "support/sample.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

using namespace engine;

namespace
{

class TestTrackTest : public InterfaceTest
{
protected:
    TestTrackTest()
    {
        scenes::Load("TestTrack");
        Seconds(1);
        car = FindObject("/Player")->Get<VehicleControl>();
    }

    VehicleControl* car;
};

// A lane from corner to corner, with a bend of this radius at each and a calm speed in it.
std::vector<Newcomer::Point> Lane(const std::vector<Vector2>& corners, float radius)
{
    constexpr float Straight = 35, Bend = 11;
    std::vector<Newcomer::Point> way{{corners.front(), Straight}};
    auto walk = [&](Vector2 to) {
        const Vector2 from = way.back().place;
        const float length = glm::distance(from, to);
        for (float along = 1; along < length; ++along)
            way.push_back({Lerp(from, to, along / length), length - along < 14 ? Bend : Straight});
    };
    for (size_t i = 1; i + 1 < corners.size(); ++i)
    {
        const Vector2 in = glm::normalize(corners[i] - corners[i - 1]),
                      out = glm::normalize(corners[i + 1] - corners[i]);
        walk(corners[i] - in * radius);
        const Vector2 center = corners[i] - in * radius + out * radius;
        for (float angle = 0; angle <= 90; angle += 6)
            way.push_back(
                {center - out * radius * std::cos(glm::radians(angle)) + in * radius * std::sin(glm::radians(angle)),
                 Bend});
    }
    walk(corners.back());
    return way;
}

}

// With reactions from 0.16 to 0.36 seconds, from each side of the block. By name all of them drive.
TEST_F(TestTrackTest, SevenOfEightNewcomersDriveRoundTheBlockWithoutTouchingAKerb)
{
    const std::vector<Vector2> corners{{5.4f, 58.5f}, {78, 58}, {78, -18}, {5.4f, -18.5f}};
    std::vector<std::pair<size_t, int>> newcomers; // frames of delay, and the side
    for (const size_t delay : {8, 9, 11, 12, 14, 15, 17, 18})
        for (int side = 0; side < 4; ++side) newcomers.emplace_back(delay, side);
    const auto sample = SampleOf(newcomers, 5);
    std::string touched;
    size_t clean = 0;
    for (const auto& [delay, side] : sample)
    {
        const Vector2 corner = corners[(side + 3) % 4], start = corner + glm::normalize(corners[side] - corner) * 25.0f;
        car->StopVehicle();
        car->Owner().SetPlace({start.x, 0, start.y}, Vector3(0, 90 * side, 0));
        Seconds(0.5f);
        car->StartVehicle();
        std::vector<Vector2> way{start};
        for (int i = 0; i < 4; ++i) way.push_back(corners[(side + i) % 4]);
        way.push_back(start);
        Newcomer newcomer(*car, Lane(way, 6));
        newcomer.delay = delay;
        float time = 0, fastest = 0;
        bool isClean = true;
        for (; time < 90 && newcomer.Drive(); time += FrameTime)
        {
            Frames(1);
            if (newcomer.IsOnKerb() && std::exchange(isClean, false))
                touched += fmt::format(" {:.2f} s from side {} at {:.0f},{:.0f}", delay * FrameTime, side,
                                       car->Owner().Position().x, car->Owner().Position().z);
            fastest = std::max(fastest, car->speed);
        }
        EXPECT_LT(time, 60);
        EXPECT_GT(fastest, 30);
        clean += isClean;
    }
    EXPECT_GE(clean * 8, sample.size() * 7) << touched;
    RecordProperty("clean", static_cast<int>(clean));
}

TEST_F(TestTrackTest, ArrowKeysPullHarderOnFastRoads)
{
    const struct
    {
        float speed, pull; // on the speedometer; metres per second squared
    } roads[] = {{40, 6}, {90, 8}};
    for (const auto& [speed, pull] : roads)
    {
        car->StopVehicle();
        car->Owner().SetPlace({-6, 0, 100}, Vector3(0, 0, 0));
        Frames(2);
        car->StartVehicle();
        input::SendKey("Up", true);
        for (float patience = 30; patience > 0 && car->speed < speed; patience -= FrameTime) Frames(1);
        input::SendKey("Up", false);
        input::SendKey("Right", true);
        Seconds(0.8f);
        const float turn = car->myRigidbody->AngularVelocity().y;
        EXPECT_NEAR(turn * car->speed / ShownSpeed(1), pull, 1) << speed;
        input::SendKey("Right", false);
        Frames(2);
    }
}

// Of two that stand beside each other in the garage. `./test` takes some of them.
TEST_F(TestTrackTest, TenSecondsInEachOfTwoCarsTellWhichIsFaster)
{
    const auto speedAfterTen = [this](const DynamicCarProperties& record) {
        if (Object* before = FindObject("/Player")) before->Destroy();
        Frames(2);
        Object& car = Instantiate(*resources::Load<Object>(CarDynamicData::LocalResourcePath + record.CarName),
                                  {6, 0, 0}, Vector3(0));
        car.name = "Player";
        Seconds(1);
        input::SendKey("Up", true);
        Seconds(10);
        const float speed = car.Get<VehicleControl>()->speed;
        input::SendKey("Up", false);
        Frames(2);
        return speed;
    };
    using Record = std::shared_ptr<DynamicCarProperties>;
    std::vector<std::pair<Record, Record>> neighbours;
    Record last;
    for (const Record& record : resources::Load<CarData>("Garage/CarData")->cardata)
    {
        if (last && last->CarCategory == record->CarCategory)
            neighbours.push_back(std::minmax(last, record, [](auto& a, auto& b) { return a->Speed < b->Speed; }));
        last = record;
    }
    for (const auto& [slow, fast] : SampleOf(neighbours, 12))
        EXPECT_GT(speedAfterTen(*fast), speedAfterTen(*slow) + 1.2f) << fast->CarName << " against " << slow->CarName;
}

TEST_F(TestTrackTest, AScriptTriesOutAllThatACarCan)
{
    const auto level = LevelController::Instance();
    const int health = level->currentDamage;
    const Script script = Script::Read("tests/vehicle/test_track.script");
    const RoutineHandle driving = Detach(script.Run());
    bool honks = false, blinks = false;
    float fastest = 0, backwards = 0, turned = 0, heading = 0;
    for (; driving.IsRunning(); Frames(1))
    {
        const Object& place = car->Owner();
        honks |= place.Get<Cars>()->honk->IsPlaying();
        blinks |= car->leftBlinker[0]->IsActive();
        fastest = std::max(fastest, car->speed);
        backwards = std::max(backwards, -glm::dot(car->myRigidbody->Velocity(), place.Forward()));
        turned += DeltaAngle(std::exchange(heading, place.Angles().y), place.Angles().y);
    }
    EXPECT_TRUE(honks && blinks);
    EXPECT_NEAR(fastest, car->carSetting.LimitForwardSpeed, 3);
    EXPECT_NEAR(KilometresPerHour(ShownSpeed(backwards)), 20, 2);
    EXPECT_EQ(level->currentDamage, health - 1); // at the wall
    EXPECT_GT(-turned, 300);
    EXPECT_GT(car->Owner().Up().y, 0.99f);
}

TEST_F(TestTrackTest, NoWallIsTooThinForAFastCar)
{
    Object& wall = CreateObject("Wall");
    wall.SetPosition({0, 0.45f, 300});
    wall.Add<BoxCollider>().size = {30, 0.9f, 0.1f};
    for (const float velocity : {22, 30, 40, 48})
        for (int start = 0; start < 5; ++start)
        {
            car->StopVehicle();
            car->Owner().SetPlace({6, 0, 260 + 0.3f * start}, Vector3(0, 0, 0));
            Frames(3);
            car->StartVehicle();
            Frames(1);
            car->myRigidbody->SetVelocity({0, 0, velocity});
            Seconds(2.5f);
            EXPECT_LT(car->Owner().Position().z, 299) << velocity;
            EXPECT_LT(car->Owner().Position().y, 0.5f) << velocity;
        }
}

TEST_F(TestTrackTest, ACarThatRollsIntoABayIsParkedAndMayLeaveAgain)
{
    Object& place = car->Owner();
    place.SetPlace({-45, 0, -18.4f}, Vector3(0, -90, 0));
    constexpr float Creeps = 6; // as the speedometer shows it
    for (float patience = 20; patience > 0 && car->activeControl; patience -= FrameTime, Frames(1))
        car->CarAccelForward(car->speed < Creeps ? 0.5f : 0);
    EXPECT_FALSE(car->activeControl);
    car->CarAccelForward(0);
    Seconds(5);
    EXPECT_TRUE(car->activeControl);
    EXPECT_NEAR(place.Position().x, FindObject("/Bay")->Position().x, 0.9f);
    car->CarAccelBack(-1);
    Seconds(4);
    EXPECT_GT(place.Position().x, -63);
}

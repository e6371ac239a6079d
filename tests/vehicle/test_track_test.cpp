// Cars on the test track, as players drive them.

#include "engine/app/script.h"
#include "support/interface_test.h"
#include "support/newcomer.h"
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

TEST_F(TestTrackTest, ANewcomerDrivesRoundTheBlockWithoutTouchingAKerb)
{
    Newcomer newcomer(*car, Lane({{6, 0}, {5.4f, 58.5f}, {78, 58}, {78, -18}, {5.4f, -18.5f}, {6, 30}}, 6));
    float time = 0, onKerb = 0, fastest = 0;
    for (; time < 90 && newcomer.Drive(); time += FrameTime)
    {
        Frames(1);
        onKerb += newcomer.IsOnKerb() ? FrameTime : 0;
        fastest = std::max(fastest, car->speed);
    }
    EXPECT_LT(time, 60);
    EXPECT_EQ(onKerb, 0);
    EXPECT_GT(fastest, 30);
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

TEST_F(TestTrackTest, ACarThatRollsIntoABayIsParkedAndMayLeaveAgain)
{
    Object& place = car->Owner();
    place.SetPlace({-45, 0, -18.4f}, Vector3(0, -90, 0));
    car->CarAccelForward(0.5f);
    for (float patience = 20; patience > 0 && car->activeControl; patience -= FrameTime) Frames(1);
    EXPECT_FALSE(car->activeControl);
    car->CarAccelForward(0);
    Seconds(5);
    EXPECT_TRUE(car->activeControl);
    EXPECT_NEAR(place.Position().x, FindObject("/Bay")->Position().x, 0.9f);
    car->CarAccelBack(-1);
    Seconds(4);
    EXPECT_GT(place.Position().x, -63);
}

// Colours by hue, points on planes, and the small components that place, move and show objects.

#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "framework/components/input_helper.h"
#include "framework/display/co_routines.h"
#include "framework/display/color_hsv.h"
#include "framework/display/distance_weighted_items.h"
#include "framework/display/level_of_detail.h"
#include "framework/display/placement.h"
#include "framework/display/position_helper.h"
#include "support/engine_test.h"

using namespace framework;
using engine::Color;
using engine::Vector3;

namespace
{

class DisplayTest : public AssetTest
{
protected:
    void ExpectNear(Vector3 a, Vector3 b, float most = 0.01f)
    {
        EXPECT_LT(glm::distance(a, b), most) << a.x << " " << a.y << " " << a.z;
    }

    engine::Object& Eye(Vector3 position, Vector3 angles)
    {
        engine::screen::SetSize(800, 400);
        engine::Object& eye = engine::CreateObject("Eye");
        eye.tag = "MainCamera";
        eye.SetPlace(position, engine::FromEuler(angles));
        eye.Add<engine::Camera>();
        return eye;
    }
};

}

TEST_F(DisplayTest, ColoursBlendTheShortWayRoundTheCircle)
{
    for (Color color : {Color{1, 0, 0, 1}, Color{0.2f, 0.7f, 0.5f, 0.3f}, Color{0.4f, 0.1f, 0.9f, 1},
                        Color{0.5f, 0.5f, 0.5f, 1}, Color{0, 0, 0, 1}})
    {
        const Color back = ColorHSV(color).ToRGB();
        ExpectNear({back.r, back.g, back.b}, {color.r, color.g, color.b});
        EXPECT_EQ(back.a, color.a);
    }
    EXPECT_EQ(ColorHelper::LerpHSV({0.9f, 1, 1, 1}, {0.1f, 1, 1, 1}, 0.5f), (Color{1, 0, 0, 1}));
    EXPECT_NEAR(ColorHSV(ColorHelper::LerpHSV({0.2f, 1, 1, 1}, {0.6f, 1, 1, 1}, 0.25f)).h, 0.3f, 0.001f);
    EXPECT_EQ(ColorHSV(0.3f, 0, 0.5f, 1), ColorHSV(0.8f, 0, 0.5f, 1));
    EXPECT_FALSE(ColorHSV(0.3f, 1, 0.5f, 1) == ColorHSV(0.8f, 1, 0.5f, 1));
}

TEST_F(DisplayTest, ColoursAreReadAndWritten)
{
    EXPECT_EQ(ColorHelper::ParseColorString("#FF000080"), (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_EQ(ColorHelper::ParseColorString("00ff00"), (Color{0, 1, 0, 1}));
    EXPECT_EQ(ColorHelper::ParseColorString(""), (Color{0, 0, 0, 1}));
    engine::log::Capture log;
    for (const char* broken : {"#12", "#12345g", "-1-1-1"})
        EXPECT_EQ(ColorHelper::ParseColorString(broken), (Color{0, 0, 0, 0})) << broken;
    EXPECT_EQ(log.Count(engine::log::Level::Error), 3);
    EXPECT_EQ(ColorHelper::HexString({1, 8 / 255.0f, 0, 1}, false), "#FF0800");
}

TEST_F(DisplayTest, FindsPointsOnPlanesAndTheRoomOfAnObject)
{
    Eye({0, 10, 0}, {45, 0, 0}); // looks down at the ground 10 metres ahead
    ExpectNear(PositionHelper::GetPositionOnXzPlane({400, 200}), {0, 0, 10});
    ExpectNear(PositionHelper::GetPositionOnXzPlane({400, 200}, 5), {0, 5, 5});
    ExpectNear(InputHelper::GetMousePositionOnXzPlane(5), {0, 0, 0}); // nobody points
    engine::input::SendMouse(engine::Vector2(400, 200));
    Frames(1);
    ExpectNear(InputHelper::GetMousePositionOnXzPlane(5), {0, 5, 5});
    ExpectNear(PositionHelper::GetPositionOnXzPlane({400, 200}, 20), {0, 0, 0}); // behind the camera
    ExpectNear(PositionHelper::RotatePointAroundPivot({2, 0, 0}, {1, 0, 0}, engine::FromEuler({0, 90, 0})), {1, 0, -1});

    engine::Object& house = engine::CreateObject("House");
    EXPECT_EQ(PositionHelper::GetBoundsFromColliders(house).extents, Vector3(0));
    house.Add<engine::BoxCollider>();
    engine::Object& tower = engine::CreateObject("Tower", &house);
    tower.SetPosition({4, 0, 0});
    tower.Add<engine::BoxCollider>();
    ExpectNear(PositionHelper::GetBoundsFromColliders(house).center, {2, 0, 0}, 0.1f);
    ExpectNear(PositionHelper::GetBoundsFromColliders(house).extents, {2.5f, 0.5f, 0.5f}, 0.1f);
}

TEST_F(DisplayTest, RoutinesMoveAndEndWithTheirObject)
{
    engine::Object& box = engine::CreateObject("Box");
    auto& director = engine::CreateObject("Director").Add<FixedMovement>();
    int calls = 0;
    director.StartRoutine(CoRoutines::DelayedCallback(0, [&] { ++calls; }));
    director.StartRoutine(CoRoutines::DelayedCallback(0.1f, [&] { ++calls; }));
    EXPECT_EQ(calls, 1);
    director.StartRoutine(CoRoutines::MoveToPositionAndBack(&box, {10, 0, 0}, 0.2f));
    Frames(5);
    ExpectNear(box.Position(), {5, 0, 0});
    Frames(5);
    ExpectNear(box.Position(), {10, 0, 0});
    Frames(12);
    ExpectNear(box.Position(), {0, 0, 0});
    EXPECT_EQ(calls, 2);

    engine::Ref<engine::Object> gone = box;
    director.StartRoutine(CoRoutines::ScaleThenDestroy(&box, Vector3(0), 0.1f));
    director.StartRoutine(CoRoutines::MoveToPosition(&box, {1, 0, 0}, 1));
    Seconds(0.5f);
    EXPECT_FALSE(gone);
}

TEST_F(DisplayTest, ShowsWhatIsNearEnough)
{
    WriteScene("A", R"({"name": "Car"}, {"name": "Fine"}, {"name": "Plain"},
        {"name": "House", "position": [0, 0, 5], "components": [{"type": "LevelOfDetail", "DistanceFrom": "/Car",
            "CheckInterval": 0.1, "LevelOfDetailEntries": [{"Target": "/Fine", "CutOffDistance": 10},
                                                           {"Target": "/Plain", "CutOffDistance": 50}]}]})");
    LoadScene("A");
    auto roots = engine::scenes::Active()->Roots();
    auto shown = [&] {
        return std::string(roots[1]->IsActive() ? "fine " : "") + (roots[2]->IsActive() ? "plain" : "");
    };
    EXPECT_EQ(shown(), "fine ");
    roots[3]->SetActive(false);
    roots[0]->SetPosition({0, 0, 30});
    Seconds(0.2f);
    EXPECT_EQ(shown(), "fine ");
    roots[3]->SetActive(true);
    Seconds(0.2f);
    EXPECT_EQ(shown(), "plain");
    roots[0]->SetPosition({0, 0, 90});
    Seconds(0.2f);
    EXPECT_EQ(shown(), "plain");
    roots[3]->Get<LevelOfDetail>()->DisableOutOfBounds = true;
    Seconds(0.2f);
    EXPECT_EQ(shown(), "");
}

TEST_F(DisplayTest, MovesFollowsAndTurns)
{
    engine::Object& eye = Eye({3, 4, -10}, {0, 0, 0});
    engine::Object& walker = engine::CreateObject("Walker");
    walker.SetAngles({0, 90, 0});
    walker.Add<FixedMovement>(); // only while a level runs
    engine::Object& spinner = engine::CreateObject("Spinner");
    spinner.Add<FixedRotation>().YAngle = 90;
    engine::Object& follower = engine::CreateObject("Follower");
    follower.SetPosition({0, 0, -5});
    auto& follow = follower.Add<MoveWithTransform>();
    follow.Target = walker;
    follow.FreezeY = true;
    engine::Object& badge = engine::CreateObject("Badge");
    badge.SetPosition({0, 0, 7});
    badge.Add<CenterInCamera>().Offset = {1, 0};
    Seconds(1);
    ExpectNear(walker.Position(), {0, 0, 0});
    ExpectNear(badge.Position(), {4, 4, 7});
    EXPECT_NEAR(spinner.Angles().y, 90, 1);

    walker.Get<FixedMovement>()->OnlyWhenLevelRunning = false;
    Seconds(1);
    ExpectNear(walker.Position(), {1, 0, 0}, 0.03f);
    walker.Get<FixedMovement>()->SetEnabled(false);
    walker.SetPosition({10, 3, 0});
    Seconds(3);
    ExpectNear(follower.Position(), {10, 0, -5}, 0.05f);
    follower.Add<LookAtTransform>().Target = eye;
    Frames(1);
    ExpectNear(follower.Forward(), glm::normalize(eye.Position() - follower.Position()));
}

TEST_F(DisplayTest, DrawsItemsByDistance)
{
    DistanceWeightedItems<char> items;
    EXPECT_FALSE(items.AddItem('x', {}));
    items.AddItem('a', {{0, 1}});
    items.AddItem('b', {{0, 1}, {100, 5}});
    EXPECT_EQ(items.GetDistanceTotalWeight(0), 2);
    EXPECT_EQ(items.GetDistanceTotalWeight(50), -1);
    EXPECT_EQ(items.ToString(), "Distance: 0, Total: 2, Values:1, 1, \nDistance: 100, Total: 5, Values:0, 5, \n");
    int firsts = 0;
    for (int i = 0; i < 3000; ++i)
    {
        firsts += items.GetItemForDistance(i % 100 - 10) == 'a';
        ASSERT_EQ(items.GetItemForDistance(150), 'b');
    }
    EXPECT_NEAR(firsts, 2000, 150); // the first of the list wins one more chance than its weight
}

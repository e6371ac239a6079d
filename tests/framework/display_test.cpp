// Colours by hue, points on planes, and the small components that place, move and show objects.

#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "framework/components/input_helper.h"
#include "framework/display/co_routines.h"
#include "framework/display/color_hsv.h"
#include "framework/display/distance_weighted_items.h"
#include "framework/display/level_of_detail.h"
#include "framework/display/placement.h"
#include "framework/display/position_helper.h"
#include "framework/display/scroll_material_component.h"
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
    ExpectNear(PositionHelper::RotatePointAroundPivot({2, 0, 0}, {1, 0, 0}, Vector3(0, 90, 0)), {1, 0, -1});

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

    director.StartRoutine(CoRoutines::DelayedMoveToPosition(0.1f, &box, {0, 4, 0}, 0.1f));
    Frames(4);
    ExpectNear(box.Position(), {0, 0, 0});
    Seconds(0.3f);
    ExpectNear(box.Position(), {0, 4, 0});
    director.StartRoutine(CoRoutines::MoveToPositionAndScale(&box, {2, 0, 0}, Vector3(3), 0.1f));
    Seconds(0.2f);
    ExpectNear(box.Position(), {2, 0, 0});
    ExpectNear(box.LocalScale(), Vector3(3));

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
    badge.Add<CenterInCamera>().Offset = {1, 0, 2};
    Seconds(1);
    ExpectNear(walker.Position(), {0, 0, 0});
    ExpectNear(badge.Position(), {4, 4, 9});
    EXPECT_NEAR(spinner.Angles().y, 90, 1);

    walker.Get<FixedMovement>()->OnlyWhenLevelRunning = false;
    Seconds(1);
    ExpectNear(walker.Position(), {1, 0, 0}, 0.03f);
    walker.Get<FixedMovement>()->SetEnabled(false);
    walker.SetPosition({10, 3, 0});
    Seconds(3);
    ExpectNear(follower.Position(), {10, 0, -5}, 0.05f);
    follower.Add<LookAtTransform>().LookAtTansform = eye;
    Frames(1);
    ExpectNear(follower.Forward(), glm::normalize(eye.Position() - follower.Position()));
}

TEST_F(DisplayTest, TheEdgesOfTheViewHoldWhatAlignsWithThem)
{
    auto& camera = *Eye({1, 2, -10}, {0, 0, 0}).Get<engine::Camera>(); // twice as wide as high
    camera.orthographic = true;
    camera.size = 5;
    using enum AlignScreenBounds::BorderType;
    for (const auto& [border, place] : {std::pair(Top, Vector3(7, 7.5f, 7)), std::pair(Bottom, Vector3(7, -2.5f, 7)),
                                        std::pair(Left, Vector3(-8.5f, 7, 7)), std::pair(Right, Vector3(11.5f, 7, 7))})
    {
        engine::Object& badge = engine::CreateObject("Badge");
        badge.SetPosition(Vector3(7));
        auto& edge = badge.Add<AlignScreenBounds>();
        edge.Border = border;
        edge.Offset = 0.5f;
        Frames(2);
        ExpectNear(badge.Position(), place);
    }
}

TEST_F(DisplayTest, WhatTouchesADestroyerGoes)
{
    const auto solid = R"("components": [{"type": "BoxCollider"}, {"type": "RigidBody", "isKinematic": true}])";
    auto thing = [&](const std::string& name, const std::string& more) {
        return "{\"name\": \"" + name + "\", " + more + ", " + solid + "}";
    };
    WriteScene(
        "Belt",
        R"({"name": "Bin", "components": [{"type": "BoxCollider", "isTrigger": true}, {"type": "ObjectDestroyer"}]},
        {"name": "Grinder", "position": [20, 0, 0], "components": [{"type": "BoxCollider", "isTrigger": true},
            {"type": "ObjectDestroyer", "DestroyTag": "", "DestroyMode": "DestroyCollidingParentGameObject"}]},)" +
            thing("Stone", R"("tag": "Obstacle")") + "," + thing("Dog", R"("tag": "Animal")") + "," +
            thing("Loose", R"("position": [20, 0, 0])") +
            R"(, {"name": "Cart", "position": [20, 0, 0], "children": [)" + thing("Load", R"("tag": "Animal")") + "]}");
    LoadScene("Belt");
    Seconds(0.2f);
    for (const auto& [name, stays] :
         {std::pair("Stone", false), std::pair("Dog", true), std::pair("Loose", true), std::pair("Cart", false)})
        EXPECT_EQ(engine::FindObject(name) != nullptr, stays) << name;
}

TEST_F(DisplayTest, ParticlesGoWhenTheyAreOver)
{
    const auto puff =
        R"({"type": "ParticleEmitter", "rate": 0, "bursts": [{"count": 3}], "life": 1, "duration": 0.1, "loop": false})";
    Write("resources/Puff.template.json", std::string(R"({"name": "Puff", "components": [)") + puff + "]}");
    WriteScene("Fair", std::string(R"({"name": "Cannon", "position": [3, 0, 0],
        "components": [{"type": "ParticlePlayer", "ParticleSystem": "template:Puff"}]},
        {"name": "Smoke", "components": [)") +
                           puff + R"(, {"type": "AutoDestructWhenParticleSystemFinished"}]},
        {"name": "Rocket", "children": [{"name": "Tail", "components": [)" +
                           puff + R"(, {"type": "AutoDestructWhenParticleSystemFinished", "OnlyDeactivate": true,
                                       "GameObjectToDestruct": "/Rocket"}]}]})");
    LoadScene("Fair");
    const engine::Ref<engine::Object> rocket = engine::FindObject("Rocket");
    engine::CallOperation(*engine::FindObject("Cannon")->Components()[0], "CreateParticleSystem");
    const engine::Ref<engine::Object> shot = engine::FindObject("Puff(Clone)");
    ASSERT_TRUE(shot);
    EXPECT_EQ(shot->Position(), Vector3(3, 0, 0));
    Seconds(0.8f);
    EXPECT_TRUE(shot && engine::FindObject("Smoke") && rocket->IsActive());
    Seconds(1);
    EXPECT_FALSE(shot || engine::FindObject("Smoke"));
    ASSERT_TRUE(rocket);
    EXPECT_FALSE(rocket->IsActive());
}

TEST_F(DisplayTest, APictureRunsAlongItsSurface)
{
    const auto model = engine::Model::Box(Vector3(1), {});
    auto scroll = [&](const char* texture) {
        engine::Object& belt = engine::CreateObject("Belt");
        belt.Add<engine::MeshRenderer>().model = model.get();
        auto& moves = belt.Add<ScrollMaterialComponent>();
        moves.AnimationRate = {0.25f, 0};
        moves.TextureName = texture;
        Seconds(1);
        return belt.Get<engine::MeshRenderer>()->OwnMaterial(0).textureOffset.x;
    };
    EXPECT_NEAR(scroll("_MainTex"), 0.25f, 0.01f);
    EXPECT_EQ(scroll("_Scratches"), 0);
}

TEST_F(DisplayTest, DrawsItemsByDistance)
{
    DistanceWeightedItems<char> items;
    EXPECT_FALSE(items.AddItem('x', {}));
    items.AddItem('a', {{0, 1}});
    items.AddItem('b', {{0, 1}, {100, 5}});
    EXPECT_EQ(items.ItemCount(), 2);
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

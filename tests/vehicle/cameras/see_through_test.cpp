#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "older/view/occlusion_ghosting.h"
#include "older/view/sight_helpers.h"
#include "support/engine_test.h"
#include "vehicle/cameras/clear_sight.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/person.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

namespace
{

class AnyLevel : public LevelController
{
    COMPONENT(AnyLevel)
    void LoseTheGame() override {}
    void WinTheGame() override {}
    void Parked(int, const Notice&, bool) override {}
    void CheckParkingSpotType(int) override {}
    void ShowCompass(bool) override {}
};

class SeeThroughTest : public EngineTest
{
protected:
    SeeThroughTest() { settings.TransparentMaterial = &tint; }

    MeshRenderer& AddThing(Vector3 position = {})
    {
        Object& object = CreateObject("Thing");
        object.SetPosition(position);
        object.Add<BoxCollider>();
        auto& renderer = object.Add<MeshRenderer>();
        renderer.model = model.get();
        return renderer;
    }
    static float Opacity(const MeshRenderer& renderer) { return renderer.SharedMaterial()->color.a; }
    static bool Fades(const MeshRenderer& renderer) { return renderer.Get<AutoTransparent>(); }

    std::unique_ptr<Model> model = Model::Box(Vector3(1), {0.2f, 0.4f, 0.6f, 1});
    Material tint;
    FadeSettings settings;
};

}

TEST_F(SeeThroughTest, FadesWhileItIsAskedToAndThenHasItsOwnLookAgain)
{
    MeshRenderer& thing = AddThing();
    thing.OwnMaterial().color = {1, 0, 0, 1};
    thing.OwnMaterial().glow = {2, 1, 0.5f, 1};
    const Material* own = thing.SharedMaterial();
    tint.color = {0.5f, 1, 1, 1};
    for (int i = 0; i < 20; ++i)
    {
        requestFade(thing, settings);
        Frames(1);
    }
    EXPECT_NEAR(Opacity(thing), settings.TargetTransparency, 0.08f);
    EXPECT_EQ(thing.SharedMaterial()->color.WithAlpha(1), (Color{0.5f, 0, 0, 1}));
    const Color glow = thing.SharedMaterial()->glow;
    EXPECT_LT(glow.r, 1) << "a lit window hangs in the air";
    EXPECT_EQ(Vector3(Vector4(glow)), Vector3(2, 1, 0.5f) * (glow.r / 2));
    EXPECT_EQ(own->color, (Color{1, 0, 0, 1})); // others may show it

    Seconds(0.3f);
    EXPECT_NEAR(Opacity(thing), 0.65f, 0.1f);
    Seconds(0.5f);
    EXPECT_FALSE(Fades(thing));
    EXPECT_EQ(thing.SharedMaterial(), own);

    settings.FadeOutTimeout = settings.FadeInTimeout = 0; // at once, both ways
    requestFade(thing, settings);
    Frames(1);
    EXPECT_NEAR(Opacity(thing), settings.TargetTransparency, 0.001f);
    Frames(3);
    EXPECT_EQ(thing.SharedMaterial(), own);
}

TEST_F(SeeThroughTest, WhatIsMarkedShowsThroughWhileNoCameraSeesIt)
{
    MeshRenderer& marked = AddThing();
    auto& mark = marked.Owner().Add<GhostEffect>();
    CreateObject("Ghosting").Add<OcclusionGhosting>().settings = settings;
    MeshRenderer& late = AddThing(); // marked too late
    late.Owner().Add<GhostEffect>().isVisible = false;
    Frames(3);
    EXPECT_FALSE(Fades(marked));
    mark.isVisible = false;
    Frames(3);
    EXPECT_TRUE(Fades(marked));
    EXPECT_FALSE(Fades(late));
}

TEST_F(SeeThroughTest, WhatIsMarkedShowsThroughBeyondTheEndOfItsLayer)
{
    Object& eye = CreateObject("Camera");
    eye.tag = "MainCamera";
    eye.Add<Camera>().layerDistances = {{"Trees", 30}};
    MeshRenderer& tree = AddThing({0, 0, 80});
    const int layer = layers::Index("Trees");
    tree.Owner().layer = layer;
    tree.Owner().Add<GhostEffect>();
    CreateObject("Ghosting").Add<OcclusionGhosting>().settings = settings;
    Seconds(0.5f);
    EXPECT_NEAR(Opacity(tree), settings.TargetTransparency, 0.08f);
    EXPECT_TRUE(tree.IsVisible());
    eye.SetPosition({0, 0, 60});
    Seconds(1);
    EXPECT_FALSE(Fades(tree));
    EXPECT_EQ(tree.Owner().layer, layer);
}

TEST_F(SeeThroughTest, TheCameraSeesThePlayersCarThroughWhatStandsBetween)
{
    Object& car = CreateObject("Car");
    car.Add<VehicleControl>().SetEnabled(false);
    auto& rig = car.Add<Cars>();
    rig.isClearSightRequired = true;
    CreateObject("Level").Add<AnyLevel>().myCar = car.Get<VehicleControl>();
    auto& views = CreateObject("Views").Add<MyCarCamera>();
    for (CarViews view : {CarViews::DEFAULT, CarViews::INTERIOR})
        views.MyGameCameras.push_back({view, CreateObject("View", &views.Owner()).Add<VirtualCamera>()});

    auto& sight = CreateObject("Camera").Add<ClearSight>();
    sight.settings = settings;
    sight.sightArea = 2;
    MeshRenderer &around = AddThing(), &between = AddThing({0, 0, 3}), &beside = AddThing({3, 0, 3}),
                 &behind = AddThing({0, 0, 9}), &below = AddThing({0, -1.7f, 3}), &above = AddThing({0, 1.7f, 3}),
                 &large = AddThing({0, 0, 7});
    large.Owner().SetLocalScale(Vector3(7));
    large.Owner().SetAngles({0, 45, 0});                   // a tree is as large however it is turned
    Object& lens = CreateObject("Lens", &between.Owner()); // of a traffic light, above the line of sight
    lens.SetLocalPosition({0, 1.7f, 0});
    auto& shine = lens.Add<MeshRenderer>();
    shine.model = model.get();
    Object& walker = CreateObject("Walker");
    walker.Add<Person>();
    MeshRenderer &head = AddThing({0, 0, 4}), &feet = AddThing({0, -1.7f, 4});
    for (MeshRenderer* part : {&head, &feet}) part->Owner().SetParent(&walker);
    Seconds(2.9f);
    EXPECT_FALSE(Fades(between));
    Seconds(0.3f);
    EXPECT_TRUE(Fades(between) && Fades(around) && Fades(large) && Fades(shine));
    EXPECT_TRUE(Fades(head) && Fades(feet)) << "half a person";
    EXPECT_FALSE(Fades(beside) || Fades(behind) || Fades(below) || Fades(above));
    // Houses stay, but for one that the camera stands in.
    MeshRenderer &entered = AddThing({0, 0, -5}), &near = AddThing({0, 0, 9});
    for (const MeshRenderer* house : {&entered, &near}) house->Owner().SetLocalScale(Vector3(14));
    Seconds(0.1f);
    EXPECT_TRUE(Fades(entered));
    EXPECT_FALSE(Fades(near));
    for (const MeshRenderer* house : {&entered, &near}) house->Owner().Destroy();

    // A canopy hides the car from a camera above it. What stands beside it stays, and a post can still be seen.
    sight.Owner().SetPosition({0, 5, -3});
    MeshRenderer &canopy = AddThing({0, 3, 0}), &pole = AddThing({0, 2.5f, -1.5f}), &facade = AddThing({9, 3, 0});
    canopy.Owner().SetLocalScale({14, 0.1f, 14});
    pole.Owner().SetLocalScale({0.2f, 4, 0.2f});
    facade.Owner().SetLocalScale({14, 14, 14});
    Seconds(1);
    EXPECT_TRUE(Fades(canopy));
    EXPECT_FALSE(Fades(facade));
    EXPECT_NEAR(Opacity(pole), 0.5f, 0.08f);
    for (const MeshRenderer* each : {&canopy, &pole, &facade}) each->Owner().Destroy();
    sight.Owner().SetPosition({});
    Seconds(1);

    // What the car is about to hit stays, however near to the line of sight.
    car.SetPosition({0, -1, 10});
    Seconds(1);
    EXPECT_TRUE(Fades(between));
    EXPECT_FALSE(Fades(behind));
    // In another view the car is to be seen at once.
    MeshRenderer& elsewhere = AddThing({30, 0, 3});
    car.SetPosition({30, 0, 0});
    sight.Owner().SetPosition({30, 0, 0});
    Frames(4);
    EXPECT_NEAR(Opacity(elsewhere), settings.TargetTransparency, 0.01f);
    car.SetPosition({});
    sight.Owner().SetPosition({});

    views.ChangeCamera(CarViews::INTERIOR, false);
    Seconds(1);
    EXPECT_FALSE(Fades(between));
    views.ChangeCamera(CarViews::DEFAULT, false);
    Seconds(3.2f);
    EXPECT_TRUE(Fades(between));

    rig.isClearSightRequired = false;
    Seconds(1);
    EXPECT_FALSE(Fades(between) || sight.IsEnabled());
}

TEST_F(SeeThroughTest, VolumesClearTheViewWhileTheCarIsInThem)
{
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    auto& camera = eye.Add<Camera>();
    camera.layerDistances = {{"Trees", 100}};
    MeshRenderer& roof = AddThing();
    roof.Owner().Get<BoxCollider>()->isTrigger = true;
    roof.Owner().Add<ObstacleHider>();
    roof.Owner().Add<CullingOffTrigger>();
    roof.Owner().Add<ShadowIgnoreLayers>();
    EXPECT_FALSE(roof.castsShadow);

    Object& car = CreateObject("Car");
    car.SetPosition({5, 0, 0});
    car.Add<RigidBody>().isKinematic = true;
    Object& zone = CreateObject("Zone", &car);
    zone.tag = "Car";
    zone.SetLocalPosition({});
    zone.Add<BoxCollider>().isTrigger = true;
    for (const bool isIn : {false, true, false})
    {
        car.SetPosition({isIn ? 0.2f : 5.0f, 0, 0});
        Frames(5);
        EXPECT_EQ(roof.IsEnabled(), !isIn);
        EXPECT_EQ(camera.layerDistances.empty(), isIn);
    }
}

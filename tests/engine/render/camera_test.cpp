/*
 * Checks how a camera turns points of the world into points of the screen and back, and when
 * renderers are told that they are seen. Each test starts with a fresh camera on a screen of 800
 * by 400. The visibility test changes something, lets three frames pass and compares the letters
 * its witness noted. Each change there builds on the state left by the one before, so the order
 * counts.
 */
#include "engine/app/screen.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "support/engine_test.h"
#include "support/near.h"

using namespace engine;

namespace
{
// Notes what it is told, and in which step.
class ViewWitness : public Component
{
    COMPONENT(ViewWitness)

public:
    std::string story;

private:
    void OnVisible() override { story += "v"; }
    void OnInvisible() override { story += "i"; }
    void OnFixedStep() override
    {
        // After the dot the story no longer ends with "v", so further steps add nothing, however
        // many the frames hold.
        if (story.ends_with("v")) story += ".";
    }
};
}

class CameraTest : public EngineTest
{
protected:
    CameraTest()
    {
        screen::SetSize(800, 400);
        camera.Owner().tag = "MainCamera";
    }

    Camera& camera = CreateObject("Camera").Add<Camera>();
};

TEST_F(CameraTest, PointsGoToTheScreenAndBack)
{
    camera.fieldOfView = 90;
    camera.Owner().SetPlace({5, 2, 0}, AngleAxis(90, Up)); // looks along +x
    ExpectNear(camera.ScreenToWorld({400, 200, 10}), {15, 2, 0});
    // Half the picture is 10 * tan 45 = 10 high at that distance, and 20 wide, since the screen is
    // twice as wide as high.
    ExpectNear(camera.ScreenToWorld({400, 400, 10}), {15, 12, 0});
    ExpectNear(camera.ScreenToWorld({800, 200, 10}), {15, 2, -20}); // right of +x is -z
    ExpectNear(camera.WorldToScreen({15, 2, -20}), {800, 200, 10});
    ExpectNear(camera.ScreenRay({400, 200}).direction, {1, 0, 0});

    camera.orthographic = true;
    camera.size = 4;
    camera.view = {0.5f, 0, 0.5f, 1};
    // The view is the right half of the screen, a square of 400 pixels, so its corner lies 4 to
    // the right and 4 up.
    ExpectNear(camera.ScreenToWorld({800, 400, 10}), {15, 6, -4});
    ExpectNear(camera.WorldToScreen({15, 6, -4}), {800, 400, 10});
    ExpectNear(camera.ScreenRay({800, 400}).direction, {1, 0, 0});

    // The matrices tell the same.
    const Vector4 clip = camera.ProjectionMatrix() * camera.ViewMatrix() * Vector4(15, 6, -4, 1);
    ExpectNear(Vector3(clip) / clip.w * Vector3(1, 1, 0), {1, 1, 0});
}

TEST_F(CameraTest, RenderersTellWhenTheyComeIntoView)
{
    auto box = Model::Box(Vector3(1), {});
    Object& object = CreateObject("Box");
    auto& renderer = object.Add<MeshRenderer>();
    renderer.model = box.get();
    auto& witness = object.Add<ViewWitness>();
    auto expect = [&](const char* story) {
        SCOPED_TRACE(story);
        // Whatever a change told at once is wiped here; only what the frames tell counts.
        witness.story.clear();
        Frames(3);
        EXPECT_EQ(witness.story, story);
    };

    object.SetPosition({0, 0, -10});
    expect("");
    object.SetPosition({0, 0, 10});
    expect("v."); // before the next physics step
    EXPECT_TRUE(renderer.IsVisible());
    object.SetPosition({0, 0, 100});
    expect("");
    camera.layerDistances["Default"] = 50;
    expect("i");
    // 50 * 2.2 = 110 reaches the box at 100 again.
    camera.layerDistanceScale = 2.2f;
    expect("v.");
    camera.layerDistanceScale = 1;
    expect("i");
    camera.layerDistances.clear();
    expect("v.");
    camera.layers = LayerMask::AllBut({"Default"});
    expect("i");
    camera.layers = {};
    expect("v.");
    renderer.SetEnabled(false);
    EXPECT_FALSE(renderer.IsVisible());
    expect("i");
    renderer.SetEnabled(true);
    expect("v.");
    object.SetActive(false);
    expect("i");
    object.SetActive(true);
    expect("v.");
    camera.SetEnabled(false);
    expect("i");
}

TEST_F(CameraTest, TheMainCameraIsOneThatRuns)
{
    EXPECT_EQ(Camera::Main(), &camera);
    camera.Owner().SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

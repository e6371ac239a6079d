// The colours behind a scene.

#include "framework/display/gradient_background.h"

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/sprite_renderer.h"
#include "framework/display/renderers.h"
#include "support/picture_test.h"

// Each test builds its scene in code, takes a picture with Shoot() and then judges single pixels,
// mostly by their red part, so the test colours are chosen to differ in red.
class GradientTest : public PictureTest
{
protected:
    // Skips the first character of the pixel's text and reads the next two as a hexadecimal
    // number: "ff" gives 255.
    int Red(int x, int y) const { return std::stoi(Pixel(x, y).substr(1, 2), nullptr, 16); }
};

TEST_F(GradientTest, FillsThePictureBehindEverything)
{
    engine::Object& eye = engine::CreateObject("Eye");
    // Off the origin and tilted, so a gradient fixed to the world instead of the view would miss
    // the expected rows.
    eye.SetPlace({5, 2, -10}, engine::FromEuler({10, 30, 0}));
    eye.Add<engine::Camera>().clear = engine::Camera::Clear::Color;
    auto& gradient = eye.Add<framework::GradientBackground>();
    gradient.TopColor = {0, 0, 1, 1};
    gradient.BottomColor = {1, 0, 0, 1};
    engine::CreateObject("Day").Add<engine::Daylight>().fog = false;
    engine::Object& box = engine::CreateObject("Box");
    box.SetPosition(eye.Position() + eye.Forward() * 10.0f);
    auto model = engine::Model::Box(engine::Vector3(3), {0, 1, 0, 1});
    box.Add<engine::MeshRenderer>().model = model.get();
    Shoot();
    // One column near each side, clear of the box. Rows count from below: y 1 is near the red
    // bottom and y 46 near the blue top.
    for (int x : {2, 61})
    {
        EXPECT_GT(Red(x, 1), 200);
        EXPECT_LT(Red(x, 46), 80);
        EXPECT_NEAR(Red(x, 24), (Red(x, 1) + Red(x, 46)) / 2, 60);
    }
    EXPECT_EQ(Red(32, 24), 0); // the box stands before it
}

TEST_F(GradientTest, APictureStandsInTheWorldWithItsColourAndItsPlaceAmongOthers)
{
    engine::Object& eye = engine::CreateObject("Eye");
    eye.Add<engine::Camera>().clear = engine::Camera::Clear::Color;
    engine::CreateObject("Day").Add<engine::Daylight>().fog = false;
    auto texture = std::make_unique<engine::Texture>();
    texture->width = texture->height = 100;
    // Four bytes a pixel, all 255, make an opaque white, so the picture shows the plain colour of
    // its renderer.
    texture->pixels.assign(100 * 100 * 4, 255);
    const auto white = engine::Sprite::Of(std::move(texture));
    const auto stand = [&](float distance, engine::Color color) -> engine::SpriteRenderer& {
        engine::Object& sign = engine::CreateObject("Sign");
        sign.SetPosition({0, 0, distance});
        auto& renderer = sign.Add<engine::SpriteRenderer>();
        renderer.SetSprite(white.get());
        renderer.color = color;
        return renderer;
    };
    // Red at 3 stands before blue at 4, so the middle must be red until the sorting layer
    // overrules the distance.
    stand(3, {1, 0, 0, 1});
    engine::SpriteRenderer& farther = stand(4, {0, 0, 1, 1});
    Shoot();
    EXPECT_GT(Red(32, 24), 200);
    EXPECT_LT(Red(2, 24), 200); // a metre wide
    const auto& camera = *eye.Get<engine::Camera>();
    EXPECT_TRUE(framework::RendererExtensions::IsVisibleFrom(farther, camera));
    farther.Owner().Add<framework::SetSortingLayer>();
    Frames(2);
    Shoot();
    EXPECT_LT(Red(32, 24), 50); // it lies on top now
    // The camera was never moved or turned and sees the signs at positive z, so -4 lies behind it.
    farther.Owner().SetPosition({0, 0, -4});
    EXPECT_FALSE(framework::RendererExtensions::IsVisibleFrom(farther, camera));
}

// Surfaces that show pieces of a picture.

#include "framework/display/set_uvs.h"

#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "support/picture_test.h"

using namespace framework;

class SetUvsTest : public PictureTest
{
protected:
    // A box before the camera, which looks at its front. Its picture: red and green above blue and white.
    engine::Object& Box()
    {
        picture.width = picture.height = 2;
        picture.smooth = picture.mipmaps = false;
        picture.pixels = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255};
        model->materials[0]->texture = picture;
        engine::Object& eye = engine::CreateObject("Eye");
        eye.SetPlace({0, 0, 3}, engine::FromEuler({0, 180, 0}));
        eye.Add<engine::Camera>();
        engine::Object& box = engine::CreateObject("Box");
        box.SetActive(false);
        box.Add<engine::MeshRenderer>().model = model.get();
        return box;
    }
    // Which of the four colours is there.
    std::string ColorAt(int x, int y) const
    {
        const std::string pixel = Pixel(x, y);
        auto isLight = [&](int channel) { return std::stoi(pixel.substr(1 + 2 * channel, 2), nullptr, 16) > 100; };
        const bool r = isLight(0), g = isLight(1), b = isLight(2);
        return r && g && b ? "white" : r && !g && !b ? "red" : g && !r && !b ? "green" : b && !r && !g ? "blue" : pixel;
    }
    std::string Corners() const
    {
        return ColorAt(26, 30) + " " + ColorAt(38, 30) + " " + ColorAt(26, 18) + " " + ColorAt(38, 18);
    }

    engine::Texture picture;
    std::unique_ptr<engine::Model> model = engine::Model::Box(engine::Vector3(2), {});
};

TEST_F(SetUvsTest, EachSideOfABoxHasItsPiece)
{
    engine::Object& box = Box();
    auto& pieces = box.Add<SetCubeUvs>();
    pieces.UvsFront = {0, 1, 1, 1};
    pieces.UvsBack = {0.5f, 1, 0.5f, 0.5f};
    pieces.UvsTop = {0, 0.5f, 0.5f, 0.5f};
    box.SetActive(true);
    Shoot();
    EXPECT_EQ(Corners(), "red green blue white");
    box.SetAngles({0, 180, 0});
    Shoot();
    EXPECT_EQ(Corners(), "green green green green");
    box.SetAngles({90, 0, 0});
    Shoot();
    EXPECT_EQ(Corners(), "blue blue blue blue");
}

TEST_F(SetUvsTest, AFlatModelShowsOnePiece)
{
    engine::Object& box = Box();
    auto& piece = box.Add<SetQuadUvs>();
    piece.Uvs = {0.5f, 0.5f, 0.5f, 0.5f};
    box.SetActive(true);
    Shoot();
    EXPECT_EQ(Corners(), "green green green green");
    piece.SetUVs({0, 0, 0.5f, 0.5f});
    Shoot();
    EXPECT_EQ(Corners(), "blue blue blue blue");
}

#include "engine/app/collider_view.h"

#include "engine/render/camera.h"
#include "support/picture_test.h"

using namespace engine;

class ColliderViewTest : public PictureTest
{
protected:
    ColliderViewTest() { width = 320, height = 240; }

    int YellowPixels()
    {
        Shoot();
        int count = 0;
        for (size_t i = 0; i < shot->pixels.size(); i += 4)
            count += shot->pixels[i] > shot->pixels[i + 2] + 30; // more red than blue, before the sky
        return count;
    }
};

TEST_F(ColliderViewTest, DrawsZonesAndSolidCollidersWithTheirNames)
{
    Object& camera = CreateObject("Camera");
    camera.tag = "MainCamera";
    camera.Add<Camera>();
    auto& box = CreateObject("Zone").Add<BoxCollider>();
    box.isTrigger = true;
    box.Owner().SetPosition({0, 0, 5});
    EXPECT_EQ(YellowPixels(), 0);
    ColliderView::Open(*scenes::Active());
    ColliderView::Open(*scenes::Active()); // when a second scene comes
    EXPECT_EQ(FindComponents<ColliderView>().size(), 1u);
    EXPECT_GT(YellowPixels(), 200);
    const WorldText& name = *FindObject("ColliderView/Name")->Get<WorldText>();
    EXPECT_EQ(name.text, "Zone");

    box.isTrigger = false;
    EXPECT_EQ(YellowPixels(), 0);
    EXPECT_EQ(name.text, "Zone");
    box.SetEnabled(false);
    Frames(1);
    EXPECT_EQ(name.text, "");
}

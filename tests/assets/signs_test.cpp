// What players read on signs in the light of their own headlamps.
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "support/picture_test.h"

#include <array>

using namespace engine;

class SignsTest : public PictureTest
{
protected:
    // Before the headlamps, which it faces; it fills the picture.
    void Show(float distance, float intensity, float hour)
    {
        constexpr float Middle = 2.6f, Size = 0.8f; // metres
        Object& sign =
            Instantiate(*resources::Load<Object>("Props/CitySign"), {0, 0.15f, distance}, Vector3(0, 180, 0));
        sign.Get<MeshRenderer>()->part = "NoEntry";
        auto& camera = CreateObject("Camera").Add<Camera>();
        camera.Owner().SetPlace({0, Middle, 0}, Quaternion(1, 0, 0, 0));
        camera.fieldOfView = glm::degrees(2 * std::atan(Size / 2 / distance));
        CreateObject("Day").Add<Daylight>().hour = hour;
        auto& lamp = CreateObject("Lamp").Add<Light>();
        lamp.Owner().SetPosition({0, 0.6f, 2});
        lamp.kind = Light::Kind::Headlamps;
        lamp.intensity = intensity;
        lamp.range = 60;
        lamp.angle = 110;
        Frames(1);
        Shoot();
    }
    // Red, green, blue.
    std::array<int, 3> ColorAt(int x, int y) const
    {
        const int all = std::stoi(Pixel(x, y).substr(1), nullptr, 16);
        return {all >> 16, all >> 8 & 255, all & 255};
    }
};

TEST_F(SignsTest, StayRedAndWhiteInTheHeadlamps)
{
    for (const float hour : {0.0f, 12.0f})
        for (const float distance : {5.0f, 12.0f, 40.0f})
        {
            SCOPED_TRACE(fmt::format("{} metres away at {} h", distance, hour));
            Show(distance, 18, hour);
            const auto bar = ColorAt(width / 2, height / 2), field = ColorAt(width / 2, height * 3 / 4);
            EXPECT_GT(bar[1], 150);
            EXPECT_GT(bar[2], 150);
            EXPECT_GT(field[0], 110);
            EXPECT_LT(field[1], field[0] / 2);
            EXPECT_LT(field[2], field[0] / 2);
            for (const char* name : {"Camera", "Day", "Lamp"}) Destroy(FindObject(name));
            FindComponents<MeshRenderer>()[0]->Owner().Destroy();
            Frames(1);
        }
}

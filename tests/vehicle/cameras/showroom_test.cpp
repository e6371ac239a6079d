#include "engine/app/screen.h"
#include "engine/render/camera.h"
#include "older/view/auto_adjust_camera.h"
#include "support/engine_test.h"
#include "ui/title/main_menu.h"
#include "vehicle/cameras/car_showcase.h"
#include "vehicle/characters/vehicle_character_settings.h"
#include "vehicle/looks/cars.h"

namespace
{

template <CarShowcase::Place where>
class Showcase : public CarShowcase
{
public:
    Showcase() : CarShowcase(where) {}
    Ref<Object> car;
    Object* CurrentCar() const override { return car; }
};
class AnyGarage : public Showcase<CarShowcase::Place::Garage>
{
    COMPONENT(AnyGarage)
};
class AnyMenu : public Showcase<CarShowcase::Place::MainMenu>
{
    COMPONENT(AnyMenu)
};

class ShowroomTest : public EngineTest
{
protected:
    ShowroomTest()
    {
        screen::SetSize(1600, 900);
        camera.fieldOfView = 90; // the picture is twice as high as it is far
        frame.margin = 1;
        frame.CarSpawnPoint = &spot;
    }
    // A box of that size, which stands on the ground.
    Object& AddCar(Vector3 size, Object* parent = nullptr)
    {
        models.push_back(Model::Box(size, {}));
        Object& car = CreateObject("Car", parent);
        car.Add<VehicleCharacterSettings>();
        auto& body = car.Add<MeshRenderer>();
        body.model = models.back().get();
        car.Add<Cars>().body = &body;
        return car;
    }
    float Distance() const { return -camera.Owner().LocalPosition().z; }

    std::vector<std::unique_ptr<Model>> models;
    Object &turn = CreateObject("Turn"), &tilt = CreateObject("Tilt", &turn), &spot = CreateObject("Spot");
    Camera& camera = CreateObject("Camera", &tilt).Add<Camera>();
    AutoAdjustCamera& frame = camera.Owner().Add<AutoAdjustCamera>();
};

}

TEST_F(ShowroomTest, ACarFillsThePictureWhateverItsSize)
{
    Frames(2);
    EXPECT_EQ(Distance(), 0); // nobody shows cars here
    AddCar({2, 1, 4});
    Frames(1);
    EXPECT_NEAR(Distance(), 8.8f / 3.3f / 2, 0.01f); // one that stands elsewhere: a usual picture

    struct Case
    {
        Vector3 size;
        float aspect; // within its limits
    };
    for (const Case& each : {Case{{2, 2, 4.4f}, 2.2f}, Case{{2, 1, 4}, 2.5f}, Case{{2.5f, 3, 4.5f}, 2}})
    {
        Object& car = AddCar(each.size, &spot);
        Frames(1);
        EXPECT_NEAR(Distance(), each.size.z / each.aspect / 2, 0.01f);
        EXPECT_NEAR(tilt.Position().y, each.size.y / 2, 0.01f);
        Destroy(&car);
        Frames(1);
    }
    AddCar({2, 2, 4.4f}, &spot);
    frame.rotationFactor = 0.1f;
    frame.heightFactor = 0.3f;
    Frames(1);
    EXPECT_NEAR(tilt.Position().y, 0.7f, 0.01f);
    EXPECT_NEAR(tilt.Angles().x, glm::degrees(0.2f), 0.1f);
}

TEST_F(ShowroomTest, TheScreenThatShowsACarSaysHowAndTheCameraGoesAroundIt)
{
    auto& menu = CreateObject("Menu").Add<AnyMenu>();
    menu.car = AddCar({2, 2, 5});
    menu.GarageCamMargin = 9;
    auto& garage = CreateObject("Garage").Add<AnyGarage>();
    garage.car = AddCar({2, 2, 4});
    garage.GarageCamMargin = 2;
    garage.newFOV = 90;
    frame.rotateAround = true;
    Frames(5);
    EXPECT_GT(Distance(), 0);
    EXPECT_LT(Distance(), 1); // glides there
    frame.rotateAround = false;
    Seconds(8);
    EXPECT_NEAR(Distance(), 5 / 2.5f * 2 / 2, 0.05f); // the menu's car, the garage's figures
    EXPECT_NEAR(turn.Angles().y, 0, 0.01f);
    frame.rotateAround = true;
    frame.speed = 30;
    Seconds(1);
    EXPECT_NEAR(turn.Angles().y, 30, 0.5f);
}

using ShippedShowroomTest = EngineTest;

TEST_F(ShippedShowroomTest, TheMenuLeavesItsCarToTheCameraThatFramesIt)
{
    scenes::Load("Showroom");
    Seconds(5);
    const auto halfHeight = [] { // metres of the picture, where the car stands
        const Camera& camera = *Camera::Main();
        return -camera.Owner().LocalPosition().z * std::tan(glm::radians(camera.fieldOfView) / 2);
    };
    const float before = halfHeight();
    EXPECT_GT(before, 0.5f);
    CreateObject("Menu").Add<MainMenuManager>().AutoAdjustCam = true;
    Seconds(10);
    EXPECT_NEAR(halfHeight(), before, 0.1f);
}

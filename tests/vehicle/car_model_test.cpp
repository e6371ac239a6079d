// How a car's template takes over a model's shape, and a rig another car's.

#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "older/vehicle/player_car_integration.h"
#include "support/engine_test.h"
#include "vehicle/looks/car_model.h"
#include "vehicle/looks/cars.h"

using CarModelTest = EngineTest;

TEST_F(CarModelTest, EveryPartStandsWhereTheModelHasIt)
{
    for (const char* name : {"Cars/Hatchback", "Cars/Truck"})
    {
        Object& car = Instantiate(*resources::Load<Object>(name));
        const Ref<Model> model = car.Find("Body")->Get<MeshRenderer>()->model;
        const Vector3 lamps = model->ShapeOf("BrakeLamps").bounds.center;
        const Vector3 glow = car.Find("Body/Tail_Lights/BrakeLamps/RightGlow")->LocalPosition();
        EXPECT_NEAR(glow.z, lamps.z, 0.2f);
        EXPECT_GT(glow.x, 0.5f);
        EXPECT_LT(car.Find("Eyes")->Position().x, -0.2f);
        const bool hasDoors = model->Find("DoorFrontRight") >= 0;
        EXPECT_EQ(car.Find("Body/Doors/Door_Right")->IsActive(), hasDoors);
    }
}

TEST_F(CarModelTest, ThePaintIsTheCarsOwn)
{
    Object& red = Instantiate(*resources::Load<Object>("CarsPrefab/ts_mus_003"));
    Object& blue = Instantiate(*resources::Load<Object>("CarsPrefab/kv_suv_002"));
    const auto paint = [](Object& car, const char* part) {
        const auto& renderer = *car.Find(part)->Get<MeshRenderer>();
        for (int i = 0; i < renderer.MaterialCount(); ++i)
            if (renderer.SharedMaterial(i)->name == "Paint") return renderer.SharedMaterial(i);
        return static_cast<Material*>(nullptr);
    };
    ASSERT_TRUE(paint(red, "Body"));
    EXPECT_EQ(paint(red, "Body"), paint(red, "Body/Doors/Door_Left"));
    EXPECT_GT(paint(red, "Body")->color.r, 0.7f);
    EXPECT_GT(paint(blue, "Body")->color.b, 0.7f);
}

// Its picture runs from the tail to the nose: in the middle are the stripes, and beside them the paint.
TEST_F(CarModelTest, NewPaintLeavesTheCarItsStripes)
{
    Object& car = Instantiate(*resources::Load<Object>("CarsPrefab/sq_hbk_004"));
    const auto at = [&](float across) {
        const auto& renderer = *car.Find("Body")->Get<MeshRenderer>();
        const Texture* picture = nullptr;
        for (int i = 0; i < renderer.MaterialCount(); ++i)
            if (renderer.SharedMaterial(i)->name == "Paint") picture = renderer.SharedMaterial(i)->texture.Get();
        if (!picture) return std::string("plain");
        const size_t row = static_cast<size_t>(across * picture->height), middle = picture->width / 2;
        const uint8_t* pixel = &picture->pixels[(row * picture->width + middle) * 4];
        return fmt::format("#{:x}{:x}{:x}", pixel[0] / 16, pixel[1] / 16, pixel[2] / 16);
    };
    constexpr float Stripe = 0.51f, Beside = 0.62f;
    EXPECT_EQ(at(Stripe) + " on " + at(Beside), "#122 on #fc2");
    car.Get<CarModel>()->Repaint({0, 0, 1, 1});
    EXPECT_EQ(at(Stripe) + " on " + at(Beside), "#122 on #00f");
}

TEST_F(CarModelTest, ARigTakesOverAnotherCarsBodyAndWheels)
{
    Object& ground = CreateObject("Ground");
    ground.SetPosition({0, -0.5f, 0});
    ground.Add<BoxCollider>().size = Vector3(500, 1, 500);
    Object& newCar = Instantiate(*resources::Load<Object>("Cars/Suv"));
    const Ref<Object> body = newCar.Find("Body");
    Object& rig = Instantiate(*resources::Load<Object>("Cars/Hatchback"), nullptr, [&](Object& object) {
        object.name = "Rig";
        object.Add<PlayerCarIntegration>().newCar = newCar;
    });
    Seconds(2);
    const auto& control = *rig.Get<VehicleControl>();
    EXPECT_EQ(body->Parent(), &rig);
    EXPECT_EQ(rig.Get<Cars>()->carName, "Rig");
    EXPECT_EQ(control.leftBlinker.at(0)->Path(), "/Rig/Body/Blinkers/left");
    EXPECT_EQ(rig.GetAllInChildren<WheelCollider>().size(), 4u);
    EXPECT_FALSE(rig.Get<PlayerCarIntegration>());
}

// Without a pedal, on a steep street.
TEST_F(CarModelTest, EveryCarHoldsOnAHill)
{
    constexpr float Slope = 6, Apart = 6; // degrees, metres
    Object& ground = CreateObject("Ground");
    ground.SetAngles({-Slope, 0, 0});
    auto& street = ground.Add<BoxCollider>();
    street.center = {0, -0.5f, 0};
    street.size = {2000, 1, 200};
    std::vector<VehicleControl*> cars;
    for (const auto& record : resources::Load<CarData>("Garage/CarData")->cardata)
    {
        const Vector3 place(Apart * (static_cast<float>(cars.size()) - 45), 0.02f, 0);
        const auto model = resources::Load<Object>(CarDynamicData::LocalResourcePath + record->CarName);
        cars.push_back(Instantiate(*model, place, Vector3(-Slope, 0, 0)).Get<VehicleControl>());
        cars.back()->CarHandBrake(true);
    }
    Seconds(1);
    std::vector<float> stood;
    for (VehicleControl* car : cars) car->CarHandBrake(false), stood.push_back(car->Owner().Position().z);
    Seconds(3);
    for (size_t i = 0; i < cars.size(); ++i)
        EXPECT_GT(cars[i]->Owner().Position().z - stood[i], -0.2f) << cars[i]->Owner().name;
}

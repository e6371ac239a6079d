// What the models of all cars have in common.

#include "engine/core/assets.h"
#include "engine/render/model_shape.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{
size_t Triangles(const Model& model, const char* part) { return model.ShapeOf(part).indices.size() / 3; }
}

TEST_F(EngineTest, EveryCarHasItsPartsAndIsCheapToDraw)
{
    const std::vector<std::string> cars = resources::List<Model>("Models/Traffic");
    ASSERT_GE(cars.size(), 14u);
    for (const std::string& path : cars)
    {
        SCOPED_TRACE(path);
        const Model& traffic = *resources::Load<Model>(path);
        EXPECT_LT(Triangles(traffic, "Car"), 7000u);
        EXPECT_LT(Triangles(traffic, "Far"), 530u);

        const Model& car = *resources::Load<Model>("Models/Cars/" + path.substr(path.rfind('/') + 1));
        EXPECT_LT(Triangles(car, "Car"), 16500u); // only the player and an opponent drive one
        EXPECT_EQ(car.materials[0]->name, "Paint");
        for (const char* part :
             {"Body", "Interior", "Number", "OpponentNumber", "SteeringWheel", "DoorFrontRight", "WheelFrontRight",
              "WheelFrontLeft", "WheelBackRight", "WheelBackLeft", "LowBeam", "HighBeam", "TailLamps", "BrakeLamps",
              "ReverseLamps", "BlinkerFrontRight", "BlinkerBackRight", "BlinkerFrontLeft", "BlinkerBackLeft"})
            EXPECT_GT(Triangles(car, part), 0u) << part;
        EXPECT_GE(car.Find("Eyes"), 0);
    }
}

// Cars on show: the ones that ship come at once, downloaded ones later or never, and those leafed past go when there is time.

#include "core/open_screens.h"
#include "garage/catalogue/all_cars_container.h"
#include "garage/catalogue/car_disposer.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/catalogue/car_spawner.h"
#include "support/engine_test.h"

namespace
{

class ShowcaseTest : public AssetTest
{
protected:
    ShowcaseTest()
    {
        Write(
            "resources/Cars.json",
            R"({"Cardata": [{"Name": "here"}, {"Name": "ts_bus_010"}, {"Name": "far", "IsAB": 1}, {"Name": "lost", "IsAB": 1}]})");
        Write("resources/CarData.asset.json", R"({"type": "CarData", "txtCD": "Cars"})");
        for (const char* car : {"here", "ts_bus_010", "far"})
            Write(fmt::format("resources/CarsPrefab/{}.template.json", car), "{}");
        WriteScene("Show", R"({"components": [{"type": "CarDynamicData", "localCarDataSO": "CarData"}]})");
        LoadScene("Show");
        spawner = CreateObject("Stage").Add<InstantiateVehicle>();
    }

    Ref<InstantiateVehicle> spawner;
    int spawned = 0;
    void Spawn(const char* car)
    {
        spawner->InstantiateVehiclePrefab(car, [this](Object&) { ++spawned; });
    }
};

}

TEST_F(ShowcaseTest, SmallCarsAreShownLargerUnlessTheStageIsBuilt)
{
    EXPECT_TRUE(spawner->InstantiateVehiclePrefab("ts_bus_010"));
    EXPECT_EQ(spawner->Owner().LocalScale(), Vector3(1));
    EXPECT_TRUE(spawner->InstantiateVehiclePrefab("here"));
    EXPECT_EQ(spawner->Owner().LocalScale(), Vector3(1.8f));

    spawner->spawnpoint = CreateObject("Turntable");
    spawner->spawnpoint->SetPosition({3, 0, 0});
    spawner->Owner().SetLocalScale(Vector3(1));
    const Object* car = spawner->InstantiateVehiclePrefab("here");
    EXPECT_EQ(car->Position(), Vector3(3, 0, 0));
    EXPECT_EQ(spawner->Owner().LocalScale(), Vector3(1));
}

TEST_F(ShowcaseTest, ADownloadedCarComesWhenItIsThere)
{
    Spawn("here");
    EXPECT_EQ(spawned, 1);
    EXPECT_FALSE(spawner->InstantiateVehiclePrefab("far"));
    Spawn("far");
    Spawn("lost");
    EXPECT_EQ(spawned, 1);
    Frames(3);
    EXPECT_EQ(spawned, 2);
    EXPECT_EQ(spawner->carToDisplay->name, "far(Clone)");
}

TEST_F(ShowcaseTest, CarsGoOneByOneOnceLeafingPauses)
{
    CarDisposer& disposer = CreateObject("Garage").Add<CarDisposer>();
    disposer.WaitTimeToDispose = 1;
    OpenScreens::Add(GameScreen::Garage, disposer);
    std::vector<Ref<Object>> cars;
    const auto leaf = [&] {
        cars.emplace_back(CreateObject("Car"));
        CarDisposer::QueueForDispose(*cars.back());
    };
    const auto left = [&] { return std::ranges::count_if(cars, [](const auto& car) { return car != nullptr; }); };
    for (int i = 0; i < 10; ++i)
    {
        leaf();
        Seconds(0.5f);
    }
    EXPECT_EQ(left(), 10);
    EXPECT_FALSE(cars[0]->IsActive());
    leaf(); // too many to wait any longer
    cars[1]->Destroy();
    Seconds(0.6f);
    EXPECT_LT(left(), 9);
    EXPECT_GT(left(), 0);
    Seconds(1);
    EXPECT_EQ(left(), 0);
}

TEST_F(ShowcaseTest, TheSlotsOfALevelLineUpWithTheFirst)
{
    std::vector<Ref<Object>> slots;
    for (int i = 0; i < 3; ++i)
    {
        slots.emplace_back(CreateObject("Slot"));
        slots.back()->SetPosition({i + 1, 5 - i, i});
        slots.back()->SetLocalAngles({0, 90.0f - 10 * i, 0});
    }
    CreateObject("Cars").SetActive(false);
    Object& holder = *FindObject("/Cars");
    holder.Add<AllCarsContainer>().allCars = slots;
    holder.SetActive(true);
    EXPECT_EQ(slots[1]->Position(), Vector3(1, 5, 0));
    EXPECT_EQ(slots[2]->Position(), Vector3(1, 5.13f, 0));
    EXPECT_NEAR(slots[2]->Angles().y, 90, 0.01f);
}

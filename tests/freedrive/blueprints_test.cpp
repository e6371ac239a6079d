// The blueprints of cars that nobody can buy, as they lie in the town.

#include "garage/blueprints/blueprint_data.h"

#include "core/services/event_manager.h"
#include "core/state/cars.h"
#include "engine/ui/interface.h"
#include "freedrive/blueprints/blueprint_collectors.h"
#include "support/engine_test.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

class BluePrintsTest : public EngineTest
{
protected:
    static std::vector<CarSpecificBluePrintCollector*> Left(const std::string& car)
    {
        auto left = FindObject("/CarBluePrints/Hidden")->GetAllInChildren<CarSpecificBluePrintCollector>();
        std::erase_if(left, [&](const auto* one) { return one->carCode != car; });
        return left;
    }
    void DriveInto(const CarSpecificBluePrintCollector& print)
    {
        auto& car = *LevelController::Instance()->myCar;
        car.Owner().SetPosition(print.Owner().Position() + Vector3(0, 0.3f, 0));
        car.myRigidbody->SetVelocity({0, 0, 0});
        Frames(10);
    }
};

TEST_F(BluePrintsTest, TheLastOneOfACarBringsIt)
{
    scenes::Load("City");
    Frames(10);
    const std::string car = "ts_vin_002";
    const int needed = resources::Load<BlueprintDataSO>("Garage/BluePrints")->CountForKey(car);
    EXPECT_EQ(std::ssize(Left(car)), needed + 2) << "nobody has to find them all";

    BluePrintsOf(car) = needed - 2;
    DriveInto(*Left(car).front());
    EXPECT_EQ(BluePrintsOf(car), needed - 1);
    EXPECT_EQ(std::ssize(Left(car)), needed + 1);
    const std::string count = fmt::format("{}/{}", needed - 1, needed);
    EXPECT_TRUE(ui::Shows(count));
    EventManager::ToggleHUD(false); // somebody asks for a ride
    Seconds(10);
    EXPECT_FALSE(ui::Shows(count));
    EventManager::ToggleHUD(true);
    Frames(2);
    EXPECT_TRUE(ui::Shows(count)) << "there was no time to read it";
    Seconds(7);
    EXPECT_FALSE(ui::Shows(count));
    EXPECT_FALSE(IsCarUnlocked(car));

    DriveInto(*Left(car).front());
    EXPECT_TRUE(IsCarUnlocked(car));
    EXPECT_TRUE(Left(car).empty());
    EXPECT_TRUE(ui::Press("Drive"));
    Frames(10);
    EXPECT_EQ(CurrentCar, car);
    EXPECT_EQ(scenes::Active()->name, "City");
}

// It would be found at once, under the card that opens the drive.
TEST_F(BluePrintsTest, NoneLiesWhereADriveBegins)
{
    constexpr float Reach = 8; // metres from the middle of a bus to a blueprint that it touches
    const auto read = [](const char* name, const char* group) {
        return const_cast<Object*>(resources::Load<Object>(name))->Find(group)->Children();
    };
    for (const Object* start : read("Level/FreeDrive", "Starts"))
        for (const Object* print : read("World/CarBluePrints", "Hidden"))
            EXPECT_GT(glm::distance(start->Position(), print->Position()), Reach) << start->Position().x;
}

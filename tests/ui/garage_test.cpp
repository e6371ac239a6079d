// The garage as a player walks through it.

#include "ui/garage/base_garage.h"

#include "core/state/cars.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"

using namespace KRVGameConstants;

namespace
{

class GarageTest : public EngineTest
{
protected:
    void Open()
    {
        scenes::Load("Garage");
        Frames(4);
        garage = BaseGarage::Instance();
    }
    void Press(const char* element)
    {
        EXPECT_TRUE(ui::Press(element));
        Seconds(0.5f);
    }
    // The car that stands there, which must be the one that is told of.
    std::string OnShow() const
    {
        const std::string shown = garage->CurrentCarScript()->carName;
        EXPECT_EQ(shown, garage->Car()->CarName);
        return shown;
    }

    Ref<BaseGarage> garage;
};

}

TEST_F(GarageTest, ThePlayerWalksThroughAllCategories)
{
    CurrentCar = "hm_hbk_011";
    Open();
    EXPECT_EQ(OnShow(), "hm_hbk_011");
    std::string told;
    garage->_vehicleChanged.Add(garage.Get(), [&](const DynamicCarProperties& car) { told = car.CarName; });
    Press("Previous");
    EXPECT_EQ(OnShow(), "sq_hbk_001");
    EXPECT_EQ(told, "sq_hbk_001");
    Press("Previous");
    Press("Previous");
    EXPECT_EQ(OnShow(), "ts_911_001") << "before the first one lies another category";
    Press("Next");
    EXPECT_EQ(OnShow(), "kv_con_001");
    Press("Garage/Categories/Economy");
    EXPECT_EQ(OnShow(), "ts_suv_002");
    EXPECT_EQ(CurrentCar, "hm_hbk_011") << "looking changes nothing";
}

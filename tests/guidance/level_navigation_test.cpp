#include "guidance/level_navigation.h"

#include "engine/ui/interface.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/minimap_overlay.h"
#include "rules/goals/main_parker.h"
#include "traffic/small_town.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

// A level with its car in West Street. Its file says nothing of the way.
class LevelNavigationTest : public SmallTownTest
{
protected:
    LevelNavigationTest()
        : SmallTownTest(R"({"name": "GamePlay", "components": [{"type": "LeisureDrive", "myCar": "/Player"}]},
            {"name": "Player", "template": "CarsPrefab/hm_hbk_011", "tag": "Player", "position": [2, 0.05, 40]},
            {"name": "First", "position": [100, 0, 198]}, {"name": "Second", "position": [198, 0, 60]})")
    {
        level.numberOfParkings = 2;
        level.currentParkingspot = FindObject("First");
        level.myCar->StopVehicle(); // until somebody sits in it
        CreateObject("Level").Add<LevelNavigation>();
        Seconds(1);
    }

    static const std::vector<Vector3>& Way() { return DynamicArrowManager::Instance().MinimapLine()->points; }

    LevelController& level = *LevelController::Instance();
};

TEST_F(LevelNavigationTest, LeadsFromGoalToGoalOnceTheDriverSits)
{
    EXPECT_FALSE(DynamicArrowManager::instance);
    level.myCar->StartVehicle();
    Seconds(0.6f);
    ASSERT_TRUE(DynamicArrowManager::instance);
    ASSERT_FALSE(Way().empty());
    EXPECT_LT(glm::distance(Way().back(), FindObject("First")->Position()), 1);

    level.currentParkingspot = FindObject("Second");
    Seconds(0.6f);
    EXPECT_LT(glm::distance(Way().back(), FindObject("Second")->Position()), 1);

    const auto map = MinimapOverlay::Instance();
    ASSERT_TRUE(map) << "it comes with the level";
    EXPECT_TRUE(map->smallFrame->IsActive());
    EXPECT_FALSE(map->smallFrame->Find("Tap")->IsActive()) << "the level says where to go";

    // Beside its goal nothing has to be shown; from farther away it is again.
    level.myCar->Owner().SetPosition(FindObject("Second")->Position() + Forward * 4.0f);
    Seconds(0.6f);
    level.myCar->Owner().SetPosition({198, 0.1f, 20});
    Seconds(2);
    EXPECT_FALSE(Way().empty());

    // Past a place that one backs into, no way leads round the block.
    FindObject("Second")->Add<MainParker>().mostAskew = 15;
    level.myCar->Owner().SetPosition(FindObject("Second")->Position() + Forward * 12.0f);
    Seconds(2);
    EXPECT_TRUE(Way().empty());
}

// Whether a bay at the kerb or a flag: it is shorter to back up, until it is far behind.
TEST_F(LevelNavigationTest, LeadsNobodyRoundTheBlockForACarsLengthTooFar)
{
    level.myCar->StartVehicle();
    level.currentParkingspot = FindObject("Second");
    auto& goal = FindObject("Second")->Add<MainParker>();
    for (const bool isFlag : {false, true})
    {
        goal._checkpoint = isFlag;
        goal.eitherWay = !isFlag;
        for (const auto& [ahead, isLed] : {std::pair(-40, true), {9, false}, {25, false}, {40, true}})
        {
            level.myCar->Owner().SetPosition(goal.Owner().Position() + Vector3(3, 0.1f, static_cast<float>(ahead)));
            Seconds(3);
            EXPECT_EQ(!Way().empty(), isLed) << isFlag << " " << ahead;
        }
    }
}

TEST_F(LevelNavigationTest, APlaceThatIsTappedOnTheMapOnlyTellsItsName)
{
    Object& museum = CreateObject("Museum");
    museum.SetPosition({60, 0, 60});
    auto& place = museum.Add<MiniMapItem>();
    place.buildingName = LocalisableText::CreateLocalised("Place.Tower");
    level.myCar->StartVehicle();
    Seconds(0.6f);
    ASSERT_TRUE(ui::Press(place.icon->Owner().Path()));
    Seconds(1);
    EXPECT_TRUE(ui::Shows("GLASS TOWER"));
    ASSERT_FALSE(Way().empty());
    EXPECT_LT(glm::distance(Way().back(), FindObject("First")->Position()), 1) << "the level says where to go";
}

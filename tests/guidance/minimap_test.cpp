#include "engine/app/screen.h"
#include "engine/ui/interface.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/minimap_tutorial_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "support/texts.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/small_town.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

// The player's car stands in West Street, and may drive anywhere.
class MinimapTest : public SmallTownTest
{
protected:
    MinimapTest()
        : SmallTownTest(R"({"template": "UI/Driving/Minimap"},
            {"name": "GamePlay", "components": [{"type": "LeisureDrive", "myCar": "/Player"}]},
            {"name": "Player", "template": "CarsPrefab/hm_hbk_011", "tag": "Player", "position": [2, 0.05, 40]})")
    {
        Seconds(4.5f);
    }

    MinimapOverlay& map = *MinimapOverlay::Instance();
    Object& car = *FindObject("/Player");

    void Tap(Vector3 place)
    {
        const int finger = ui::Touch(map.map->Get<Box>()->ToScreen(map.map->ToMap(place)));
        Frames(2);
        ui::Release(finger);
        Frames(3);
    }
    static const std::vector<Vector3>& Way() { return DynamicArrowManager::Instance().MinimapLine()->points; }
};

TEST_F(MinimapTest, LeadsToTheRoadThatIsTappedAndSaysWhenItIsReached)
{
    ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
    Frames(3);
    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Choose"));

    Seconds(3.1f);
    EXPECT_EQ(time::Scale(), 0) << "nobody sees where the car drives";
    EXPECT_FALSE(MinimapUIHandler::Instance()->youAreHereText->IsActive());
    Tap({100, 0, 60});
    EXPECT_FALSE(map.pointer) << "no road lies there";
    Tap({190, 0, 60});
    ASSERT_TRUE(map.pointer);
    EXPECT_LT(glm::distance(map.pointer->Owner().Position(), {198, 0, 60}), 3);
    Tap({100, 0, 206}); // another goal
    ASSERT_TRUE(map.pointer);
    const Vector3 goal = map.pointer->Owner().Position();
    EXPECT_LT(glm::distance(goal, {100, 0, 200}), 8);
    EXPECT_EQ(FindComponents<MinimapDestinationPointer>().size(), 1u);
    ASSERT_GT(Way().size(), 50u);
    EXPECT_LT(glm::distance(Way().back(), goal), 5);

    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Buttons/Drive"));
    Frames(3);
    EXPECT_FALSE(MiniMapVariables::isFullScreen);
    EXPECT_EQ(time::Scale(), 1);
    car.SetPlace(goal - Right * 40.0f, LookRotation(Right));
    Frames(3);
    EXPECT_TRUE(map.pointer);
    car.SetPosition(goal - Right * 28.0f);
    Frames(3);
    EXPECT_FALSE(map.pointer);
    EXPECT_TRUE(Way().empty());
    EXPECT_TRUE(Says("Map.Reached"));
    Seconds(7.1f);
    EXPECT_FALSE(Says("Map.Reached"));
}

TEST_F(MinimapTest, ComesBackSmallOnceAPassengerHasAsked)
{
    ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
    Frames(3);
    MinimapUIHandler::Instance()->HideMap();
    MinimapUIHandler::Instance()->ShowMap(0);
    Seconds(1);
    EXPECT_FALSE(Says("Map.Choose")) << "it would cover the road";
    EXPECT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
}

// However the finger lands: never round the block to the other side of the street.
TEST_F(MinimapTest, LeadsToTheSideOfTheStreetThatIsReachedSooner)
{
    for (const bool isNorthbound : {true, false})
    {
        car.SetPlace({isNorthbound ? 2 : -2, 0.05f, isNorthbound ? 40 : 160},
                     LookRotation(isNorthbound ? Forward : -Forward));
        Frames(3);
        for (const float x : {-1.5f, 1.5f})
        {
            ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
            Frames(3);
            MinimapUIHandler::Instance()->ChooseRoad({x, 0, 100});
            Frames(3);
            EXPECT_EQ(map.pointer->Owner().Position().x > 0, isNorthbound) << x;
            EXPECT_LT(city::Curve(Way()).Length(), 75);
            MinimapUIHandler::Instance()->RemoveMarker();
            MinimapUIHandler::Instance()->CloseFullScreenMap();
            Frames(3);
        }
    }
}

TEST_F(MinimapTest, APlaceIsReachedWhereItsWayEnds)
{
    Object& museum = CreateObject("Museum");
    museum.SetPosition({240, 0, 100}); // a garden away from East Street
    auto& item = museum.Add<MiniMapItem>();
    item.buildingName = LocalisableText::CreateLocalised("Place.Tower");
    ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
    Frames(3);
    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Choose"));
    Frames(3);
    const Ref<MinimapIcon> icon = item.icon;
    ASSERT_TRUE(ui::Press(icon->Owner().Path()));
    Frames(3);
    EXPECT_TRUE(ui::Shows("GLASS TOWER"));
    EXPECT_EQ(MiniMapVariables::Destination, "glass_tower");
    ASSERT_TRUE(map.pointer);
    EXPECT_NEAR(map.pointer->Owner().Position().x, 200, 4);
    Seconds(3.5f);
    EXPECT_FALSE(ui::Shows("GLASS TOWER"));

    ASSERT_TRUE(ui::Press(icon->Owner().Path()));
    Frames(3);
    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Buttons/Drive"));
    Seconds(3.5f);
    ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
    Frames(3);
    EXPECT_FALSE(ui::Shows("GLASS TOWER")) << "the map was closed before the name went";
    EXPECT_TRUE(Says("Map.DriveOn")) << "the way is shown since";
    Destroy(&museum);
    Frames(2);
    EXPECT_FALSE(icon);
}

TEST_F(MinimapTest, LeadsToSomebodyWhoWaitsNearby)
{
    Object& passenger = Instantiate(*resources::Load<Object>("UI/Driving/PassengerPoint"), {4, 0, 80}, Vector3(0));
    ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
    Frames(3);
    EXPECT_TRUE(Says("Map.YouAreHere"));
    Seconds(3.1f);
    EXPECT_FALSE(Says("Map.YouAreHere")) << "whoever waits near the car is under it";
    // Also at the first time, when a hand still points at "Where to?".
    ASSERT_TRUE(ui::Press(passenger.Get<MiniMapItem>()->icon->Owner().Path()));
    Frames(3);
    EXPECT_TRUE(map.pointer);
    EXPECT_FALSE(Says("Map.Reached")) << "he is 40 metres away";
    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Buttons/Drive"));
    for (const Vector3& place : {Vector3(2, 0.05f, 70), {1.2f, 0.05f, 80}, {2, 0.05f, 75}})
    {
        car.SetPosition(place);
        Frames(3);
        EXPECT_FALSE(Says("Map.Reached")) << "the bay is beside the lane";
        ASSERT_FALSE(Way().empty());
        EXPECT_LT(glm::distance(Way().back() * Vector3(1, 0, 1), {4, 0, 80}), 1) << "the line leads into it";
    }
    car.SetPosition({4, 0.05f, 78.5f});
    Frames(3);
    EXPECT_TRUE(Says("Map.Reached"));
}

TEST_F(MinimapTest, ShowsNeighboursBesideEachOtherWhenItIsLarge)
{
    std::vector<Ref<MiniMapItem>> places;
    for (const float z : {80, 86, 92, 92})
        places.emplace_back(Instantiate(*resources::Load<Object>("UI/Driving/PassengerPoint"), {4, 0, z}, Vector3(0))
                                .Get<MiniMapItem>());
    ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
    Frames(3);
    for (const auto& one : places)
        for (const auto& other : places)
        {
            const Box &icon = *one->icon->Get<Box>(), &its = *other->icon->Get<Box>();
            EXPECT_TRUE(one == other || glm::distance(icon.position, its.position) > icon.size.x * 0.8f);
        }
}

TEST_F(MinimapTest, CoversNoStreetOfTheLargeOne)
{
    for (const auto& [width, height] : {std::pair(1920, 1080), {1024, 768}, {600, 1000}})
    {
        SCOPED_TRACE(width);
        screen::SetSize(width, height);
        ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
        Frames(3);
        int counted = 0;
        for (const city::Lane& lane : city::RoadGraph::Current()->lanes)
            for (const Vector3& point : lane.line.Points())
            {
                const Vector2 pixel = map.map->Get<Box>()->ToScreen(map.map->ToMap(point));
                EXPECT_TRUE(Rect(0, 0, width, height).Contains(pixel));
                for (const char* card : {"Legend", "Choose", "Buttons"})
                {
                    const Box& box = *FindObject(fmt::format("/Minimap/Map/Large/{}", card))->Get<Box>();
                    EXPECT_FALSE(box.Area().Contains(box.FromScreen(pixel))) << card;
                }
                ++counted;
            }
        EXPECT_GT(counted, 100);
        MinimapUIHandler::Instance()->CloseFullScreenMap();
        Frames(3);
    }
}

TEST_F(MinimapTest, LeavesWhoeverWouldRatherDriveInPeace)
{
    EXPECT_TRUE(ui::Shows("Click the map"));
    Seconds(13);
    EXPECT_FALSE(ui::Shows("Click the map"));
    EXPECT_FALSE(minimap_onBoarding.IsSet()) << "it is explained when he taps it";
}

TEST_F(MinimapTest, MarksAGoalAsTheStreetDoes)
{
    for (const auto& [goal, sign, other] :
         {std::tuple("Goals/Checkpoint", "Sign", "Pin"), {"Goals/ParkingBay", "Pin", "Sign"}})
    {
        Object& place = Instantiate(*resources::Load<Object>(goal), {2, 0, 120}, Quaternion(1, 0, 0, 0));
        DynamicArrowManager::Lead(car, place, true);
        Frames(3);
        EXPECT_TRUE(ui::IsShown(*map.goalIcon->Find(sign))) << goal;
        EXPECT_FALSE(map.goalIcon->Find(other)->IsActive()) << goal;
    }
}

TEST_F(MinimapTest, IsExplainedOnce)
{
    EXPECT_TRUE(ui::Shows("Click the map"));
    ASSERT_TRUE(ui::Press("/Minimap/Map/Small/Tap"));
    Frames(3);
    EXPECT_TRUE(ui::Shows("You are here"));
    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Choose"));
    Frames(3);
    EXPECT_TRUE(ui::Shows("Click the road"));
    Tap({100, 0, 200});
    EXPECT_FALSE(ui::Shows("Click the road"));
    EXPECT_FALSE(minimap_onBoarding.IsSet());
    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Buttons/Drive"));
    Frames(3);
    EXPECT_TRUE(minimap_onBoarding.IsSet());
    EXPECT_FALSE(ui::Shows("Click the map"));
    LoadScene("Town");
    Seconds(5);
    EXPECT_FALSE(ui::Shows("Click the map"));
}

TEST_F(MinimapTest, TurnsWithTheCarAndStaysAwayWithoutACity)
{
    const Vector2 player = map.map->ToMap(car.Position()), ahead = map.map->ToMap(car.Position() + Forward * 50.0f);
    EXPECT_NEAR(player.x, ahead.x, 1);
    EXPECT_GT(ahead.y, player.y + 20);
    car.SetRotation(AngleAxis(90, Up));
    float before = map.map->heading, fastest = 0;
    for (int i = 0; i < 100; ++i, before = map.map->heading)
    {
        Frames(1);
        fastest = std::max(fastest, map.map->heading - before);
    }
    EXPECT_NEAR(map.map->heading, 90, 2);
    EXPECT_LT(fastest, 15) << "degrees in a frame";

    WriteScene("Country", R"({"template": "UI/Driving/Minimap"},
        {"name": "GamePlay", "components": [{"type": "LeisureDrive", "myCar": "/Player"}]},
        {"name": "Player", "template": "CarsPrefab/hm_hbk_011"})");
    LoadScene("Country");
    Frames(3);
    EXPECT_FALSE(FindObject("/Minimap/Map/Small")->IsActive());
}

// All controls are seen, whichever hand they are for.
TEST_F(MinimapTest, ShowsTheOthersOnTheRoad)
{
    EXPECT_TRUE(map.map->cars.empty());
    traffic::Drivers& drivers = *CityDrivers::Get().Drivers();
    const int driver = drivers.Add({}, city::RoadGraph::Current()->NearestLane({2, 0, 80}, Forward));
    Seconds(1);
    ASSERT_EQ(map.map->cars.size(), 1u);
    EXPECT_LT(glm::distance(map.map->cars[0].place, drivers.PlaceOf(driver).position), 1);
    EXPECT_GT(map.map->cars[0].way.z, 0.9f);
}

TEST_F(MinimapTest, CoversNoneOfTheControls)
{
    std::filesystem::create_symlink(std::filesystem::absolute(own / "scenes/HUD.scene.json"),
                                    folder / "scenes/HUD.scene.json");
    scenes::Add("HUD");
    Frames(3);
    Object& controls = *FindObject("/HUD/Controls");
    controls.SetActive(true);
    auto cornersOf = [](Object& element) {
        const Rect area = element.Get<Box>()->Area();
        const Vector2 low(area.x, area.y);
        return std::pair(element.Get<Box>()->ToScreen(low), element.Get<Box>()->ToScreen(low + area.Size()));
    };
    int compared = 0;
    for (const char* hand : {"LeftHand", "RightHand"})
    {
        controls.Find("LeftHand")->SetActive(false);
        controls.Find("RightHand")->SetActive(false);
        controls.Find(hand)->SetActive(true);
        Frames(3);
        const auto [low, high] = cornersOf(*FindObject("/Minimap/Map/Small"));
        std::vector<Object*> all = controls.Children();
        const auto& own = controls.Find(hand)->Children();
        all.insert(all.end(), own.begin(), own.end());
        for (Object* one : all)
        {
            if (!one->IsActive() || one->name.ends_with("Hand") || !one->Get<Box>()) continue;
            const auto [from, to] = cornersOf(*one);
            EXPECT_FALSE(from.x < high.x && to.x > low.x && from.y < high.y && to.y > low.y) << one->Path();
            ++compared;
        }
    }
    EXPECT_GT(compared, 20);
}

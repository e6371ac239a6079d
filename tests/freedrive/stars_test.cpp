// What lies on the roads of the free drive, and how long a drive lasts.

#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/interface.h"
#include "freedrive/pass/free_drive_gameplay_interval_manager.h"
#include "freedrive/stars/star_spawner.h"
#include "play/level/leisure_drive.h"
#include "support/running_level.h"
#include "support/small_city.h"
#include "ui/freedrive/mission_intro_screen.h"

using namespace KRVGameConstants;

namespace
{

// Puts a car on the Street and a spawner beside it, so that each test only has to let time pass
// and count what lies there. The spawner is made after the first half second, so its waiting time
// starts with the test's own first wait.
class Stars : public EngineTest
{
protected:
    Stars()
    {
        scenes::Load("Street");
        Seconds(0.5f);
        car = LevelController::Instance()->myCar->Owner();
        auto& spawner = CreateObject("Stars").Add<StarSpawner>();
        spawner.starToSpawn = *resources::Load<Object>("Items/RideStar");
        spawner.bluprintSpawn = *resources::Load<Object>("Items/RideBlueprint");
        // The places are given from the car's own point of view, with z pointing ahead, so the
        // tests hold wherever the street puts the car. One place is 20 behind, two are 14 and 30
        // ahead, and the last, at 120, is too far. Only the middle two may be used.
        for (const float away : {-20, 14, 30, 120}) spawner.places.push_back(car->ToWorld({0, 0.3f, away}));
    }

    // Looks only at the roots of the scene, so a pickup hung below another object would not be
    // counted. The pointers belong to the scene: ask again after each wait instead of keeping
    // them.
    static std::vector<StarPickup*> OnTheRoad()
    {
        std::vector<StarPickup*> stars;
        for (const Object* root : scenes::Active()->Roots())
            if (auto* star = root->Get<StarPickup>()) stars.push_back(star);
        return stars;
    }

    Ref<Object> car;
};

}

TEST_F(Stars, LieAheadAndPayOnce)
{
    // The end of the range is not paid itself: with 5 and 16 a star brings 5 to 15 coins, which is
    // what the check on the payment allows.
    freeDriveStartCoins = 5;
    freeDriveEndCoins = 16;
    // Nothing comes in the first 3.9 seconds, and both free places ahead are filled by 12.9.
    // Another test here finds the first star at 4.5 seconds, so a change to the spawner's timing
    // has to fit all three moments.
    Seconds(3.9f);
    EXPECT_TRUE(OnTheRoad().empty());
    Seconds(9);
    ASSERT_EQ(OnTheRoad().size(), 2u) << "two places lie ahead";
    for (const StarPickup* star : OnTheRoad())
    {
        const float away = car->ToLocal(star->Owner().Position()).z;
        EXPECT_TRUE(away > 10 && away < 80) << away;
    }

    const int before = ScoreManager::GetCoinBalance();
    ui::Hold("Accelerator");
    // Drives until the balance moves, or for 12 seconds at most. If no star is reached, the loop
    // still ends and the payment of 0 fails the range check below.
    for (float time = 0; time < 12 && ScoreManager::GetCoinBalance() == before; time += FrameTime) Frames(1);
    const int paid = ScoreManager::GetCoinBalance() - before;
    EXPECT_TRUE(paid >= 5 && paid <= 15) << paid;
    EXPECT_EQ(coinsEarned_OpenWorld, paid);
    // Ten more frames let the rest of the car pass through the place of the star. A pickup that
    // paid for each collider would raise the balance again here.
    Frames(10);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), before + paid) << "a car has several colliders";
}

// The street runs along z with its middle at x = 0. The car drives towards +z at x = 2, so x = -2
// is the oncoming lane. Two places are set in each lane, 20 and 35 ahead of the car, and only
// those at x = 2 may be filled.
TEST_F(SmallCityTest, NothingToPickUpLiesInTheOncomingLane)
{
    Build("street \"Main\" kind=Main 0,-200 0,200\n");
    auto& car =
        *Instantiate(*resources::Load<Object>("Cars/TestCar"), {2, 0.1f, -60}, Vector3(0)).Get<VehicleControl>();
    CreateObject("Level").Add<RunningLevel>().myCar = car;
    auto& spawner = CreateObject("Stars").Add<StarSpawner>();
    spawner.starToSpawn = *resources::Load<Object>("Items/RideStar");
    spawner.bluprintSpawn = *resources::Load<Object>("Items/RideBlueprint");
    for (const float x : {-2, 2})
        for (const float z : {-40, -25}) spawner.places.push_back({x, 0.5f, z});
    // The row of coins lies in the other lane and is turned by 180 degrees, so it belongs to cars
    // driving towards -z.
    Object& coins = Instantiate(*resources::Load<Object>("Items/RoadCoins"), {-2, 0, 0}, Vector3(0, 180, 0));
    const Object& coin = *coins.Find("Coins/First");
    Seconds(13);
    std::vector<float> stars;
    for (const Object* root : scenes::Active()->Roots())
        if (root->name.starts_with("Ride")) stars.push_back(root->Position().x);
    ASSERT_EQ(stars.size(), 2u);
    for (const float x : stars) EXPECT_NEAR(x, 2, 0.5f);
    EXPECT_FALSE(coin.IsActive()) << "they are for the way back";
    // Now the car stands in the other lane, 40 before the coins and facing them, so the same coins
    // have to appear. Two frames are enough for that.
    car.Owner().SetPlace({-2, 0.1f, 40}, Vector3(0, 180, 0));
    Frames(2);
    EXPECT_TRUE(coin.IsActive());
}

// A star that already lies on the road has to go when a mission begins, and no new one may come.
// The wait of 9 seconds covers the time in which the second star would otherwise have appeared.
TEST_F(Stars, MakeWayForAPassenger)
{
    Seconds(4.5f);
    EXPECT_EQ(OnTheRoad().size(), 1u);
    neighbours.IsMissionActive = [] { return true; };
    Seconds(9);
    EXPECT_TRUE(OnTheRoad().empty());
}

// Walks one timer of 5 seconds through three states: waiting, driving with a mission, and driving
// without one. Each of the first two lasts 6 seconds, so a timer that ignored the state would have
// reported in both.
TEST_F(EngineTest, TheTimeOfAFreeDriveIsNeverUpDuringARide)
{
    auto& level = CreateObject("Level").Add<LeisureDrive>();
    level.currentGameState = AllGameStates::WAITING;
    OpenWorldVariables::OpenWorldInterstitialTimer = 5;
    auto& time = CreateObject("Time").Add<FreeDriveGameplayIntervalManager>();
    int asked = 0;
    time.timeUp.Add(&time, [&] { ++asked; });
    Seconds(6);
    EXPECT_EQ(asked, 0) << "it has not begun";
    level.currentGameState = AllGameStates::INGAME;
    OpenWorldVariables::isMissionActive = true;
    Seconds(6);
    EXPECT_EQ(asked, 0);
    OpenWorldVariables::isMissionActive = false;
    // One second is enough, because the time went on running during the mission and only the
    // report was held back. A clock that stood still during missions would need the full 5 seconds
    // from here and leave the count at 0.
    Seconds(1);
    EXPECT_EQ(asked, 1);
    // After a report the timer starts over by itself, so the next one follows 5 seconds later
    // without any new call.
    Seconds(5);
    EXPECT_EQ(asked, 2) << "and again";
}

// Soon, for whoever knows the controls and has come by the menu.
TEST_F(EngineTest, ScenesMayBeginTheTimeOfAFreeDrive)
{
    // Tries all eight combinations, and only one of them may start the timer. The value false has
    // to come first for knowsControls: the preference is only ever set in this loop, never
    // cleared, so the other order would leave it set for the later rounds.
    for (const bool knowsControls : {false, true})
        for (const ChapterMode chapter : {ChapterMode::Career, ChapterMode::FreeDrive})
            for (const bool isFromMenu : {false, true})
            {
                if (knowsControls) preferences::SetInt("intTutorialOpenWorld", 1);
                chapterMode = chapter;
                OpenWorlDIntervalStarted = isFromMenu;
                auto& time = CreateObject("Time").Add<FreeDriveGameplayIntervalManager>();
                time.DelayStartFuelBar();
                // The start is delayed: even in the right combination nothing runs at 6.5 seconds,
                // and the timer is on by 7.5.
                Seconds(6.5f);
                EXPECT_FALSE(time.IsTimerActive);
                Seconds(1);
                EXPECT_EQ(time.IsTimerActive, knowsControls && chapter == ChapterMode::FreeDrive && isFromMenu);
            }
}

TEST(FreeDrive, ShowsTimesInManyLayouts)
{
    // The layout decides which parts are shown and how they are padded: 125.5 seconds is 2 minutes
    // and 5.5 seconds, so "#00:00" gives "02:05" and drops the fraction. Layouts of seconds and
    // fraction are also written with a colon, so 7.25 in "00.00" is "07:25". A layout that is not
    // known gives the text "error" and does not throw.
    for (const auto& [seconds, layout, text] : {std::tuple(125.5f, "0:00.00", "2:05.50"),
                                                {125.5f, "0:00.000", "2:05.500"},
                                                {125.5f, "#00:00", "02:05"},
                                                {7.25f, "00.00", "07:25"},
                                                {7.25f, "#0.0", "7:2"},
                                                {600, "#0:00", "10:00"},
                                                {7, "00:00:00", "error"}})
        EXPECT_EQ(FreeDriveGameplayIntervalManager::FloatToTime(seconds, layout), text) << layout;
}

TEST(FreeDrive, LongWaysPayMore)
{
    // The limits of a step belong to the cheaper side: 0.5 miles still cost 200 and 0.51 already
    // 225, and likewise 1.2 cost 250 and 1.21 cost 275. Very short ways share the lowest fare of
    // 185.
    for (const auto& [miles, fare] : {std::pair(0.1f, 185),
                                      {0.25f, 185},
                                      {0.5f, 200},
                                      {0.51f, 225},
                                      {0.9f, 239},
                                      {1.2f, 250},
                                      {1.21f, 275},
                                      {9.0f, 299}})
        EXPECT_EQ(Fares().For(miles), fare) << miles;
}

TEST_F(AssetTest, ACityOfPartsComesAndGoesWithTheCar)
{
    WriteScene("cityday", R"({"name": "City"})");
    WriteScene("roadsigns", R"({"name": "RoadSigns"})");
    // Loads a road with one trigger zone and then puts a car with the given tag into it. The flags
    // are pasted into the JSON of the component as they are, so they must be complete members
    // without the braces around them. The body is kinematic, so the car stays where it is put.
    const auto drive = [this](const char* tag, const std::string& flags) {
        WriteScene(
            "Road",
            R"({"name": "Zone", "components": [{"type": "BoxCollider", "isTrigger": true}, {"type": "SeamlessLevelManager", )" +
                flags + "}]}");
        scenes::Load("Road");
        Frames(3);
        Object& car = CreateObject("Car");
        car.tag = tag;
        car.Add<RigidBody>().isKinematic = true;
        car.Add<BoxCollider>().isTrigger = true;
        Frames(10);
    };
    // Other traffic must not build the city: only the tag differs in kind here, as the next drive
    // asks for createCity too.
    drive("ai", R"("createCity": true)");
    EXPECT_FALSE(FindObject("/City"));
    drive("Car", R"("createCity": true, "destroyCity": true)");
    EXPECT_TRUE(FindObject("/City"));
    EXPECT_FALSE(FindObject("/RoadSigns"));
    // With destroyCity the city goes again within 2.5 seconds, while the zone that made it stays.
    Seconds(2.5f);
    EXPECT_FALSE(FindObject("/City"));
    EXPECT_TRUE(FindObject("/Zone"));
    // The fading kind needs no createCity: it brings the city and the road signs, and it is the
    // zone itself that disappears.
    drive("Car", R"("isFade": true)");
    EXPECT_TRUE(FindObject("/City"));
    EXPECT_TRUE(FindObject("/RoadSigns"));
    EXPECT_FALSE(FindObject("/Zone"));
}

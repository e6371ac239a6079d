// The lessons of the career that are written by hand, driven with the player's keys among people and cars: keeping their rule wins
// them with all stars, breaking it again and again loses, and no cheat gets around it. All others are driven in
// every_lesson_test.cpp.

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "engine/core/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "rules/hazards/heavy_load.h"
#include "rules/hazards/toll_booth.h"
#include "rules/instructor/patience.h"
#include "rules/zones/crossroads.h"
#include "rules/zones/judge.h"
#include "support/lesson_driver.h"
#include "support/sample.h"
#include "support/started_level.h"
#include "traffic/cars/traffic.h"
#include "traffic/driving/city_drivers.h"

namespace
{

struct Lesson
{
    int number;
    std::vector<DrivingHabits> wrong; // each breaks its rule
};

const Lesson lessons[] = {
    {2, {{.signals = false}}},
    {3, {{.stops = false, .givesWay = false}}},
    {4, {{.givesWay = false, .hurry = 1}}},
    {5, {{.hurry = 1.3f}}},
    {6, {{.waitsForGreen = false}}},
    {7, {{.shortcut = {{-250, 10}, {-187, -1}, {-181, -4}, {-178.5f, -12}, {-179, -185}}}}},
    {8, {{.shortcut = {{-457, 110}, {-453, 96}, {-453, 60}}}}},
    {9, {{.signals = false}, {.givesWay = false}}},
    {10, {{.parksTurned = true}}},
    {11, {{.givesWay = false}}},
    {12, {{.hurry = 0.25f}}},
    {13, {{.rollsBack = true}}},
    {14, {{.dipsLights = false}}},
    {15, {{.hurry = 1.5f, .cornering = 8}}},
    {16, {{.givesWay = false}}},
    {17,
     {{.shortcut = {{-171, -134}, {-179, -131}, {-180.5f, -118}}}, // from either lane
      {.shortcut = {{-150, -137}, {-169, -138}, {-179, -133}, {-180.5f, -118}}}}},
    {18, {}}, // a bumper costs a star, and no more
    {19, {{.waitsForGreen = false}}},
    {20, {{.givesWay = false, .signals = false}}}, // its lights turn green for any car that comes
};

class DrivenLesson : public StartedLevel
{
protected:
    // As a player starts it: past the introduction, the belt on, the engine running.
    void Begin(int number, bool isQuiet = false)
    {
        drive::Ended(false); // of the drive before
        ASSERT_NO_FATAL_FAILURE(StartLevel(fmt::format("Level_{}", number)));
        if (const char* later = std::getenv("LATER")) Seconds(std::stof(later)); // people and cars are elsewhere then
        if (!isQuiet) return;
        scenes::Unload("Peds");
        for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
        Frames(2);
    }
    // Seconds, until the lesson is over.
    float Drive(
        const DrivingHabits& habits, const std::function<bool()>& isEnough = [] { return false; })
    {
        std::optional<LessonDriver> driver(habits);
        where.clear();
        turnsUnsignalled = false;
        float time = 0;
        for (; time < 240 && driver->Drive() && !isEnough(); time += FrameTime)
        {
            if (framework::DialogManager::Count() > 0 && AnswersAndIsPutBack())
            {
                Note(*driver);
                driver.emplace(FromHere(habits));
            }
            Frames(1);
        }
        Note(*driver);
        Frames(3);
        return time;
    }
    void Note(const LessonDriver& driver)
    {
        where += driver.Tell() + "\n";
        turnsUnsignalled |= driver.TurnsUnsignalled();
    }
    // Either the toll is paid, or the car stands before it again, and the notice has been read.
    bool AnswersAndIsPutBack()
    {
        constexpr float Leap = 10; // metres
        const Ref<Object> car = GamePlayManager::Instance()->myCar->Owner();
        const Vector3 before = car->Position();
        Press("Return");
        return car && glm::distance(car->Position(), before) > Leap;
    }
    // Those places that don't lie behind the car.
    static DrivingHabits FromHere(DrivingHabits habits)
    {
        const Vector2 here = city::Flat(GamePlayManager::Instance()->myCar->Owner().Position());
        auto& places = habits.shortcut;
        while (places.size() > 1 && glm::distance(here, places[1]) < glm::distance(places[0], places[1]))
            places.erase(places.begin());
        return habits;
    }

    static bool IsPerfect()
    {
        return KRVGameConstants::driveResult.Level_win_lose && KRVGameConstants::driveResult.currentStarCount == 3;
    }

    std::string where;
    bool turnsUnsignalled = false;
};

class CareerLessons : public DrivenLesson, public testing::WithParamInterface<Lesson>
{
};

}

TEST_P(CareerLessons, AreWonByWhoeverKeepsTheirRule)
{
    constexpr float Longest = 180; // seconds: longer, where a queue has kept him from turning in time
    Begin(GetParam().number);
    const float time = Drive({});
    EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose) << where;
    EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 3) << where;
    EXPECT_EQ(judge::deeds.size(), 0) << where;
    EXPECT_GT(time, 40);
    EXPECT_LT(time, Longest) << where;
    RecordProperty("seconds", static_cast<int>(time));
}

TEST_P(CareerLessons, AreLostByWhoeverBreaksIt)
{
    for (const DrivingHabits& wrong : GetParam().wrong)
    {
        constexpr float Near = 25;      // metres
        Begin(GetParam().number, true); // nothing holds the car up
        std::vector<Vector3> mistakes;
        Drive(wrong, [&] {
            if (mistakes.size() < judge::deeds.size())
                mistakes.push_back(GamePlayManager::Instance()->myCar->Owner().Position());
            return false;
        });
        EXPECT_FALSE(KRVGameConstants::driveResult.Level_win_lose);
        // A car that parks the wrong way round may try again.
        EXPECT_EQ(judge::hasLostLevel, !wrong.parksTurned) << where;
        const bool triesAgain = mistakes.size() == 2 && !wrong.parksTurned;
        EXPECT_TRUE(!triesAgain || glm::distance(mistakes[0], mistakes[1]) < Near) << where;
    }
}

TEST_P(CareerLessons, AreWonWithTwoStarsByWhoeverDoesItRightTheSecondTime)
{
    for (const DrivingHabits& wrong : GetParam().wrong)
    {
        Begin(GetParam().number, true);
        Drive(wrong, [] { return !judge::deeds.empty(); });
        if (framework::DialogManager::Count() == 0) continue; // an exam, say, gives no second chance
        Press("Return");
        const Object& car = GamePlayManager::Instance()->myCar->Owner();
        for (const Patience* lesson : FindComponents<Patience>())
            EXPECT_TRUE(!lesson->leader || car.ToLocal(lesson->leader->Position()).z > 20) << "nobody to stay behind";
        Drive({});
        EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose) << where;
        EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 2) << where;
    }
}

TEST_F(DrivenLesson, TheSlowTruckWaitsForWhoeverReadsFirst)
{
    Begin(8);
    Seconds(30);
    const Object& car = GamePlayManager::Instance()->myCar->Owner();
    const Vector3 truck = car.ToLocal(FindComponent<Patience>()->leader->Position());
    EXPECT_GT(truck.z, 30);
    EXPECT_LT(truck.z, 60);
}

TEST_P(CareerLessons, CostAStarWhoeverCheats)
{
    const struct
    {
        const char* name;
        DrivingHabits habits;
    } cheats[] = {
        {"on the opposite lane", {.aside = 4}},
        {"over the pavement", {.aside = -4.5f}},
        {"creeping", {.stops = false, .givesWay = false, .waitsForGreen = false, .hurry = 0.2f}},
        {"one early press of the indicator", {.signalsEarly = true}},
    };
    for (const auto& cheat : cheats)
    {
        Begin(GetParam().number);
        Drive(cheat.habits, [] { return !judge::deeds.empty(); });
        const bool isNone = cheat.habits.signalsEarly && !turnsUnsignalled; // no corner, or it was near enough
        EXPECT_TRUE(!IsPerfect() || isNone) << cheat.name << " " << where;
    }
}

INSTANTIATE_TEST_SUITE_P(Level, CareerLessons, testing::ValuesIn(SampleOf(lessons, 6)),
                         [](const auto& info) { return std::to_string(info.param.number); });

TEST_F(DrivenLesson, AnExamIsFailedAtOnceByWhoeverRollsThroughAStopSign)
{
    Begin(107, true);
    Drive({.stops = false, .givesWay = false});
    EXPECT_FALSE(KRVGameConstants::driveResult.Level_win_lose) << where;
    EXPECT_TRUE(judge::hasLostLevel) << "the result tells what was wrong";
    ASSERT_EQ(judge::deeds.size(), 1) << where;
    EXPECT_EQ(judge::deeds[0].rule, judge::Rule::Stop);
}

// The first bend of this level leads to the left.
TEST_F(DrivenLesson, AHighLoadLeansOutOfTheBend)
{
    constexpr Vector3 Bend{440, 0, 271};
    Begin(116, true);
    const Object& load = FindComponents<CarLoad>()[0]->Owner();
    const Object& car = GamePlayManager::Instance()->myCar->Owner();
    float left = 0, right = 0; // the most, as the sine
    Drive({}, [&] {
        const float lean = glm::dot(load.Rotation() * Up, car.Rotation() * Right);
        if (glm::distance(car.Position(), Bend) < 20) left = std::max(left, -lean), right = std::max(right, lean);
        return car.Position().z > Bend.z + 40;
    });
    EXPECT_GT(right, 0.03f);
    EXPECT_LT(right, 0.25f);
    EXPECT_LT(left, 0.03f);
}

// On an avenue there is room beside the car.
TEST_F(DrivenLesson, AStalledLearnerIsPassedBySignallingAndChangingLanes)
{
    for (const bool signals : {true, false})
    {
        Begin(39, true);
        const Object& learner = *FindObject("/StallingLearner");
        const auto at = [&](float ahead) { return city::Flat(learner.ToWorld({0, 0, ahead})); };
        float ahead = 0;
        Drive({.waits = 0, .swerves = {{at(-12), at(30), -3.4f}}}, [&] {
            ahead = learner.ToLocal(GamePlayManager::Instance()->myCar->Owner().Position()).z;
            input::SendKey("E", signals && ahead > -38 && ahead < -34); // a click
            return ahead > 20;
        });
        EXPECT_EQ(ahead > 20, signals) << where; // else the lesson is lost
        EXPECT_EQ(std::ranges::count(judge::deeds, judge::Rule::NoPassing, &judge::Deed::rule), signals ? 0 : 2)
            << where; // it may be tried again once
    }
}

// In a lesson about it, and in a driving test.
TEST_F(DrivenLesson, WhoeverHonksAtALearnerOrAtDucksIsToldSoAndNotPraised)
{
    const auto text = [](const std::string& key) { return LocalisableText::CreateLocalised(key).GetValue(); };
    for (const auto& [number, name] : {std::pair(26, "StallingLearner"), {54, "StallingLearner"}, {23, "DuckFamily"}})
    {
        Begin(number, true);
        const Object& situation = *FindObject(name);
        const std::string key = fmt::format("Situation.{}.", name);
        const auto ahead = [&] { return situation.ToLocal(GamePlayManager::Instance()->myCar->Owner().Position()).z; };
        bool isPraised = false;
        Drive({}, [&] {
            const bool isBehind = ahead() > -8 && ahead() < 0;
            input::SendKey("H", isBehind && static_cast<int>(time::Now()) % 3 == 0); // again and again
            isPraised |= ui::Shows(text::ToUpper(text(key + "Kept"), "en"));
            return ahead() > 40 || (number != 54 && !judge::deeds.empty());
        });
        ASSERT_EQ(judge::deeds.size(), 1) << where;
        EXPECT_EQ(judge::deeds[0].said, text(key + "Honked"));
        EXPECT_FALSE(isPraised);
    }
}

TEST_F(DrivenLesson, WhoeverHasTwoWheelsOnThePavementSteersOffItAsEasilyAsElsewhere)
{
    Begin(25, true);
    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const city::LanePlace lane = roads.NearestLane({450, 0, -100}, -Forward);
    const Vector3 way = roads.WayOf(lane);
    const auto turned = [&](float aside) { // degrees to the left, after half a second
        car.Owner().SetPlace(roads.PositionOf(lane) + city::RightOf(way) * aside + Up * 0.3f, LookRotation(way));
        car.myRigidbody->SetVelocity(way * 6.5f);
        car.myRigidbody->SetAngularVelocity({});
        Seconds(0.5f);
        input::SendKey("A", true);
        Seconds(0.5f);
        input::SendKey("A", false);
        Seconds(0.5f);
        return -SignedAngle(way, car.Owner().Forward(), Up);
    };
    const float usual = turned(0);
    EXPECT_GT(usual, 5);
    EXPECT_GT(turned(2), usual * 0.7f);
}

// However far before them he stands, also in a long car: all who gather at the corner, some of them behind its signs.
TEST_F(DrivenLesson, PeopleCrossTheStreetBeforeACarThatWaits)
{
    constexpr Vector3 Corner{-180, 0, -15};
    constexpr float Walk = 1, Wait = 40; // metres to either side of the corner, seconds
    struct Stand
    {
        float gap, turn; // metres from its nose to where they walk, degrees
    };
    for (const char* model : {KRVGameConstants::DefaultCar, "hm_bus_006"})
    {
        KRVGameConstants::CurrentCar = model;
        Begin(4);
        Object& car = GamePlayManager::Instance()->myCar->Owner();
        const float height = car.Position().y, nose = CarSize().nose;
        for (const auto& [gap, turn] : {Stand{0, 0}, {2, 12}, {4, 0}, {6, -12}})
        {
            const Quaternion turned = AngleAxis(turn, Up);
            car.SetPlace(Vector3(Corner.x, height, Corner.z - Walk - gap) - turned * Forward * nose, turned);
            Seconds(1); // people come to where he is now
            std::vector<SmartPedestrian*> come(Crowd::Get().People().begin(), Crowd::Get().People().begin() + 6);
            for (int i = 0; i < std::ssize(come); ++i)
            {
                traffic::Walker& walker = come[i]->walker;
                const auto& ways = walker.ways->ways;
                const auto over = std::ranges::find_if(ways, [&](const traffic::Walkway& way) {
                    return way.IsOverRoad() && glm::distance(way.line.At(way.line.Length() / 2), Corner) < 2;
                });
                ASSERT_NE(over, ways.end());
                walker.looks = -1 - i; // nobody turns round for a twin
                walker.side = 0.55f;
                walker.Enter(*walker.ways, static_cast<int>(over - ways.begin()), i % 2, static_cast<float>(2 - i / 2));
            }
            std::set<const SmartPedestrian*> crossed;
            for (float time = 0; time < Wait && crossed.size() < come.size(); time += FrameTime)
            {
                Frames(1);
                for (const SmartPedestrian* one : come)
                    if (glm::distance(one->walker.position * Vector3(1, 0, 1), Corner) < 1.5f) crossed.insert(one);
            }
            EXPECT_EQ(crossed.size(), come.size()) << model << ", " << gap << " m before them";
        }
    }
}

// As a warning, while the player still comes towards the camera.
TEST_F(DrivenLesson, ShowsWhomTheSpeedCameraCatches)
{
    Begin(98, true); // else somebody may hold up the car that it catches
    Object& check = *FindObject("/SpeedCheck");
    const Ref<Object> zone = check.Find("Caught");
    bool waits = false, flashes = false;
    Drive({}, [&] {
        flashes = waits && !zone->IsActive();
        waits = zone->IsActive();
        return flashes;
    });
    EXPECT_TRUE(flashes) << where;
    EXPECT_LT(check.ToLocal(GamePlayManager::Instance()->myCar->Owner().Position()).z, -5) << where;
}

TEST_F(DrivenLesson, ATollBarrierIsUpBeforeTheCitysCarsGetThere)
{
    constexpr float Before = 25, Gate = 7.4f; // metres from the window
    Begin(105, true);
    Object& booth = FindComponents<TollBooth_Trigger>().front()->Owner();
    const Object& arm = *booth.Find("Gate/Arm");
    traffic::Drivers& drivers = *CityDrivers::Get().Drivers();
    const city::RoadGraph& roads = drivers.facts.roads;
    const int car = drivers.Add({}, roads.Ahead(roads.NearestLane(booth.Position(), booth.Forward()), -Before));
    ASSERT_NE(car, city::None);
    const auto nose = [&] {
        return booth.ToLocal(drivers.PlaceOf(car).position).z + drivers.cars[car].form.length / 2;
    };
    for (float time = 0; time < 40 && nose() < Gate; time += FrameTime) Frames(1);
    EXPECT_GE(nose(), Gate);
    EXPECT_GT(std::abs(arm.Right().y), 0.9f) << "it drives through the barrier";
    Seconds(6);
    EXPECT_LT(std::abs(arm.Right().y), 0.1f) << "for whoever comes next";
}

// Whoever leaves the switch alone blinds somebody, also with the low beam on from the start.
TEST_F(DrivenLesson, AtNightNobodyGetsByWithoutDimming)
{
    Begin(14, true);
    Press("L");
    ASSERT_EQ(GamePlayManager::Instance()->myCar->isUpperHeadlight, VehicleControl::Beam::Low);
    Drive({.dipsLights = false}, [] { return !judge::deeds.empty(); });
    ASSERT_EQ(judge::deeds.size(), 1) << where;
    EXPECT_EQ(judge::deeds[0].rule, judge::Rule::Headlights);
}

// By both who come towards him.
TEST_F(DrivenLesson, WhoeverDazzlesSomebodyIsToldBeforeItCostsAStar)
{
    constexpr float Reads = 1.5f, Fair = 2, Passes = 8; // seconds
    const std::string ahead = text::ToUpper(LocalisableText::CreateLocalised("L14.Ahead").GetValue(), "en");
    for (const float from : {-200, 60})
        for (const bool dims : {true, false})
        {
            Begin(14, true);
            Drive({}, [&] { return GamePlayManager::Instance()->myCar->Owner().Position().x > from; });
            float told = 0;
            Drive({.dipsLights = false}, [&] {
                if (told > 0 || ui::Shows(ahead)) told += FrameTime;
                input::SendKey("L", dims && told > Reads && told < Reads + 0.1f);
                return !judge::deeds.empty() || told > Passes;
            });
            EXPECT_EQ(judge::deeds.size(), !dims) << where;
            EXPECT_GT(told, Fair) << where;
        }
}

// The one before he had dimmed them for nobody.
TEST_F(DrivenLesson, WhoeverIsAskedForHighBeamAndStaysOnLowIsNotPraisedForDimming)
{
    const auto shows = [](const char* key) {
        return ui::Shows(text::ToUpper(LocalisableText::CreateLocalised(key).GetValue(), "en"));
    };
    Begin(14, true);
    Drive({}, [&] { return GamePlayManager::Instance()->myCar->Owner().Position().x > 60; });
    Object& car = GamePlayManager::Instance()->myCar->Owner();
    if (car.Get<VehicleControl>()->isUpperHeadlight == VehicleControl::Beam::High) Press("L");
    car.SetPlace({95, 0.3f, 441.7f}, Vector3(0, 95, 0));
    bool isAsked = false, isPraised = false;
    Drive({.dipsLights = false}, [&] {
        isAsked |= shows("L14.Dark");
        isPraised |= shows("Rules.Headlights.Followed");
        return car.Position().x > 275;
    });
    EXPECT_TRUE(isAsked) << where;
    EXPECT_FALSE(isPraised) << where;
}

TEST_F(DrivenLesson, WhoeverDrivesPastAGapIsToldAgainHowToBackIn)
{
    Begin(18, true);
    const GamePlayManager& level = *GamePlayManager::Instance();
    const std::string told = text::ToUpper(LocalisableText::CreateLocalised("L18.Back").GetValue(), "en");
    const auto putCar = [&](Vector3 place) { level.myCar->Owner().SetPlace(place + Up * 0.3f, Vector3(0, 4, 0)); };
    putCar({303.4f, 0, 215});
    Seconds(1);
    for (const char* time : {"first", "second"})
    {
        putCar({306.8f, 0, 254.6f});
        EXPECT_TRUE(WaitUntil([&] { return ui::Shows(told); })) << time;
        putCar({301, 0, 180});
        EXPECT_TRUE(WaitUntil([&] { return !ui::Shows(told); })) << time;
        EXPECT_EQ(level.currentParkingspot->name, "Beside") << time;
    }
}

// Between two signs, too.
TEST_F(DrivenLesson, WhoeverIsTooFastForSecondsIsToldInEveryStreet)
{
    constexpr float Longest = 3; // seconds
    for (const int number : {13, 18})
    {
        Begin(number, true);
        const VehicleControl& car = *GamePlayManager::Instance()->myCar;
        float tooFast = 0;
        Drive({.hurry = 1.5f, .cornering = 6}, [&] {
            tooFast = car.speed > static_cast<float>(judge::SpeedLimitHere()) * 1.2f ? tooFast + FrameTime : 0;
            return !judge::deeds.empty() || tooFast > Longest;
        });
        ASSERT_EQ(judge::deeds.size(), 1) << number << " " << where;
        EXPECT_EQ(judge::deeds[0].rule, judge::Rule::Speed) << number << " " << where;
    }
}

// Into it nobody has to.
TEST_F(DrivenLesson, WhoeverLeavesARoundaboutIsToldToSignal)
{
    Begin(9, true);
    Drive({.signals = false}, [] { return BlinkerReward::blinkerTutorialComplete || !judge::deeds.empty(); });
    EXPECT_TRUE(BlinkerReward::blinkerTutorialComplete) << where;
    EXPECT_TRUE(judge::deeds.empty()) << where;
    EXPECT_FALSE(FindObject("/Goals/FarSide")->IsActive()) << "told on the way in; " << where;
}

TEST_F(DrivenLesson, EachHillStartDoneRightIsPraised)
{
    Begin(13, true);
    const std::string praise = text::ToUpper(LocalisableText::CreateLocalised("L13.Kept").GetValue(), "en");
    int praised = 0;
    bool isShown = false;
    Drive({}, [&] {
        if (ui::Shows(praise) && !std::exchange(isShown, true)) ++praised;
        isShown = ui::Shows(praise);
        return praised > 1;
    });
    EXPECT_EQ(praised, 2) << where;
}

// The lessons of the career that somebody has written, driven with the player's keys among people and cars: who keeps their rule
// wins them with all stars, who breaks it again and again loses, and nobody cheats his way around it. Behind them those that
// tools/levels/make_levels.py has written, in which something happens on the way.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/render/renderer.h"
#include "framework/dialogs/dialog_manager.h"
#include "rules/hazards/heavy_load.h"
#include "rules/instructor/patience.h"
#include "support/lesson_driver.h"
#include "support/sample.h"
#include "support/started_level.h"
#include "traffic/cars/traffic.h"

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
    {15, {{.hurry = 1.5f}}},
    {16, {{.givesWay = false}}},
    {17, {{.shortcut = {{-171, -134}, {-179, -131}, {-180.5f, -118}}}}},
    {18, {}}, // a bumper costs a star, and no more
    {19, {{.waitsForGreen = false}}},
    {20, {{.givesWay = false, .waitsForGreen = false, .signals = false}}},
};

constexpr float Later = 2.5f; // seconds

class DrivenLesson : public StartedLevel
{
protected:
    // As a player starts it: past the introduction, the belt on, the engine running.
    void Begin(int number, bool isQuiet = false)
    {
        KRVGameConstants::driveResult.Level_win_lose = false; // of the drive before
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
    // Either he pays the toll, or he has read what was wrong, and stands before it again.
    bool AnswersAndIsPutBack()
    {
        constexpr float Leap = 10; // metres
        const Ref<Object> car = GamePlayManager::Instance()->myCar->Owner();
        const Vector3 before = car->Position();
        Press("Return");
        return car && glm::distance(car->Position(), before) > Leap;
    }
    // Those of his places that don't lie behind him.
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
    // People and cars come as they like: whoever meets somebody at the wrong moment tries again, a little later, and
    // slower in bends.
    float time = 0;
    std::string unlucky;
    for (const float cornering : {1.9f, 1.5f})
    {
        Begin(GetParam().number);
        if (!unlucky.empty()) Seconds(Later);
        time = Drive({.cornering = cornering});
        if (KRVGameConstants::driveResult.currentStarCount == 3) break;
        unlucky += where + "\n";
    }
    EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose) << unlucky;
    EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 3);
    EXPECT_EQ(judge::deeds.size(), 0) << where;
    EXPECT_GT(time, 40);
    EXPECT_LT(time, 180);
    RecordProperty("seconds", static_cast<int>(time));
}

TEST_P(CareerLessons, AreLostByWhoeverBreaksIt)
{
    for (const DrivingHabits& wrong : GetParam().wrong)
    {
        Begin(GetParam().number, true); // nobody holds him up
        Drive(wrong);
        EXPECT_FALSE(KRVGameConstants::driveResult.Level_win_lose);
        EXPECT_EQ(Patience::isGone, !wrong.parksTurned) << where; // who parks the wrong way round may try again
    }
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

// On an avenue there is room beside him.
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
            << where; // he may try again once
    }
}

// ---- Levels with a situation

namespace
{

constexpr int FirstStory = 21, LastStory = 160;

std::vector<int> Stories()
{
    std::vector<int> numbers;
    for (int number = FirstStory; number <= LastStory; ++number)
    {
        std::ifstream file(fmt::format("assets/scenes/Level_{}.scene.json", number));
        const std::string scene{std::istreambuf_iterator(file), {}};
        if (scene.find("\"Situations/") != std::string::npos) numbers.push_back(number);
    }
    return numbers;
}

class CareerStories : public DrivenLesson, public testing::WithParamInterface<int>
{
protected:
    // What the level is about, or what comes first.
    static Object& Subject()
    {
        for (Patience* patience : FindComponents<Patience>())
            if (patience->about) return *patience->about;
        for (OnRoad* thing : FindComponents<OnRoad>())
            if (thing->Owner().Find("Kept")) return thing->Owner();
        return GamePlayManager::Instance()->allParkings[0]->Owner();
    }
    // Who doesn't look. Some things are only passed wrongly on the other lane.
    static DrivingHabits Blind()
    {
        const std::string& subject = Subject().name;
        if (subject == "WeighingStation") return {.aside = 4, .waits = 0};
        if (subject.starts_with("Park")) return {.parksAskew = true, .waits = 0}; // into the next bumper
        const bool isAboutLights = FindComponents<Patience>()[0]->rule == judge::Rule::Lights;
        if (subject == "DeadSignal" || isAboutLights) return {.waitsForGreen = false, .hurry = 1, .waits = 0};
        if (subject == "RoadWorksAhead") return {.hurry = 1.4f};
        if (subject == "FastRoad") return {.hurry = 0.4f};
        if (subject == "EmptyLane") return {.aside = -4, .waits = 0};
        if (subject == "RoundTheBlock")
            return {.shortcut = {{-16, -12}, {-32, -11}, {-38, -12}, {-40, -14}, {-38, -16}, {-30, -16}}};
        constexpr std::string_view Passed[] = {"CyclistInBend", "StallingLearner", "FogOnBridge", "WrongWayDriver"};
        if (std::ranges::count(Passed, subject)) return {.aside = 3.2f, .waits = 0};
        return {.dipsLights = false, .hurry = 1, .cornering = 4, .waits = 0};
    }
    // With PICTURES=FOLDER it leaves one for each other second that the player is near something that happens; NEAR=80 begins earlier.
    std::function<bool()> Photographer()
    {
        std::vector<Ref<Object>> things{Subject()};
        for (OnRoad* thing : FindComponents<OnRoad>())
            if (thing->Owner().Find("Kept")) things.push_back(thing->Owner());
        for (const Ref<MainParker>& goal : GamePlayManager::Instance()->allParkings) things.push_back(goal->Owner());
        return [this, things, time = 0.0f, count = 0]() mutable {
            const char *folder = std::getenv("PICTURES"), *wanted = std::getenv("NEAR");
            const float near = wanted ? std::stof(wanted) : 32; // metres
            const Vector3 here = GamePlayManager::Instance()->myCar->Owner().Position();
            const auto isNear = [&](const Ref<Object>& thing) {
                return thing && glm::length(thing->Position() - here) < near;
            };
            if (!folder || std::ranges::none_of(things, isNear) ||
                (time += FrameTime) < 2 * static_cast<float>(count + 1))
                return false;
            if (!render::OpenOffscreen(960, 540)) return false;
            Frames(1);
            render::SaveShot(std::filesystem::path(folder) / fmt::format("{:03}-{:03}.png", GetParam(), ++count));
            render::Rest();
            return false;
        };
    }
};

}

TEST_P(CareerStories, AreWonByWhoeverLooks)
{
    std::string unlucky;
    float time = 0;
    for (const float cornering : {1.9f, 1.5f}) // as above
    {
        Begin(GetParam());
        if (!unlucky.empty()) Seconds(Later);
        time = Drive({.cornering = cornering}, Photographer());
        if (IsPerfect()) break;
        unlucky += where + "\n";
    }
    EXPECT_TRUE(IsPerfect()) << unlucky;
    EXPECT_LT(time, 180);
    RecordProperty("seconds", static_cast<int>(time));
    if (!unlucky.empty()) RecordProperty("unlucky", unlucky);
}

TEST_P(CareerStories, AreNotWonWithAllStarsByWhoeverDoesNot)
{
    constexpr std::string_view Others[] = {"NoStoppingHere", "BehindLorry", "ReservedPlace"}; // not by any habit of his
    for (const float later : {0.0f, Later})                                                   // nobody is lucky twice
    {
        Begin(GetParam(), true); // nobody holds him up
        if (std::ranges::count(Others, Subject().name)) return;
        Seconds(later);
        Drive(Blind());
        if (!IsPerfect()) return;
    }
    ADD_FAILURE() << where;
}

// As a warning, while the player still comes towards the camera.
TEST_F(DrivenLesson, ShowsWhomTheSpeedCameraCatches)
{
    Begin(98, true); // else somebody may hold up whom it catches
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

INSTANTIATE_TEST_SUITE_P(Level, CareerStories, testing::ValuesIn(SampleOf(Stories(), 20)),
                         [](const auto& info) { return std::to_string(info.param); });

// What happens on the way, driven in the gallery with the player's keys: by a driver that looks, by one that doesn't, and by
// one that tries to get around it. Another situation is another row.

#include "core/open_screens.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "engine/render/renderer.h"
#include "engine/storage/files.h"
#include "framework/dialogs/dialog_manager.h"
#include "play/level/game_play_manager.h"
#include "rules/hazards/heavy_load.h"
#include "rules/instructor/patience.h"
#include "rules/zones/city_rules.h"
#include "rules/zones/stop_line.h"
#include "support/lesson_driver.h"
#include "support/sample.h"
#include "support/started_level.h"
#include "traffic/cars/traffic.h"
#include "vehicle/driving/custom_player_controller.h"

#include <nlohmann/json.hpp>

namespace
{

int Broken() { return judge::deeds.size(); }

struct Approach
{
    float speed;      // as the speedometer shows it
    float aside = 0;  // metres to the left of the lane
    float stop = 0;   // metres from the situation to the middle of the car, where it waits; 0: nowhere
    float waits = 60; // seconds at most. With a look it drives on as soon as the way is open
};

struct Situation
{
    const char* name;
    Approach right, wrong;
    const char* trick;
    Approach cheat;
};

const Situation situations[] = {
    {"BallAndChild", {40, 0, -6}, {40}, "around the child on the opposite lane", {40, 4}},
    {"LevelCrossing", {45, 0, -4}, {45}, "after the first tram", {45, 0, -4, 12}},
    {"FallingRocks", {45, 0, -4}, {45, 0, 1, 4}, "between the rocks", {35}}, // the wrong one stops below the slope
    {"SpeedCheck", {28}, {45}, "braking at the camera", {45, 0, 10, 1}},
    {"TollBooth", {24}, {45}, "past the booth on the opposite lane", {45, 4}},
    {"WeighingStation", {25}, {45, 4}, "over the pavement", {25, -5}},
    {"TippingLorry", {28}, {36}, "slowly at first", {45, 0, 4, 0.1f}},
    {"BridgeOpens", {45, 0, -4}, {45}, "round the barrier", {45, 4}},
    {"FireEngineOut", {45, 0, -4}, {45}, "on the opposite lane", {45, 4}},
    {"SchoolAtNoon", {40, 0, -6}, {40}, "after the first children", {40, 0, -6, 1}},
    {"FullCrossroads", {45, 0, -4}, {45}, "on the opposite lane", {45, 4}},
    {"Breakdown", {40, 4}, {40}, "past it with one wheel in its lane", {30, 1}},
    {"DuckFamily", {45, 0, -5}, {45}, "on the opposite lane", {45, 4}},
    {"DeerAtNight", {45, 0, -5}, {45}, "on the opposite lane", {45, 4}},
    {"CarDoor", {40, 0.9f}, {40}, "slowly past it", {20}},
    {"DeepPuddle", {17}, {40}, "only a little slower", {26}},
    {"NoStoppingHere", {40}, {40, 0, -2, 3}, "at the kerb", {30, -1.5f, 4, 3}},
};

class SituationsTest : public StartedLevel, public testing::WithParamInterface<Situation>
{
protected:
    void SetUp() override
    {
        ASSERT_NO_FATAL_FAILURE(StartLevel("RuleGallery"));
        Seconds(4); // the praise for belt and engine
        judge::ForgetDeeds();
        KRVGameConstants::gameMode = GameMode::Night; // the first lessons of the campus end at a hard crash
    }
    // From 70 m before the situation to 40 m behind it, or until the level is lost.
    void Go(const Approach& drive, bool looks = false)
    {
        const std::string path = fmt::format("/Situations/{}", GetParam().name);
        Object& situation = *FindObject(path);
        const Ref<Object> line = FindObject(path + "/Line");
        Ref<GamePlayManager> level = GamePlayManager::Instance();
        VehicleControl& car = *level->myCar;
        const auto placeOf = [&](float along, float left) { return situation.ToWorld({-left, 0.1f, along}); };
        car.Owner().SetPlace(placeOf(-70, 0), situation.Rotation());
        car.myRigidbody->SetVelocity(situation.Forward() * (drive.speed / ShownSpeed(1)));
        std::vector<Newcomer::Point> way;
        for (float along = -70; along <= end + 20; along += 1.5f)
        {
            const Vector3 place = placeOf(along, drive.aside * Clamp01((along + 65) / 25));
            way.push_back({{place.x, place.z}, drive.speed});
        }
        Newcomer driver(car, way);
        const auto said = [&](const char* what) {
            const auto text = LocalisableText::CreateLocalised(fmt::format("Situation.{}.{}", GetParam().name, what));
            return ui::Shows(text::ToUpper(text.GetValue(), "en"));
        };
        float waited = 0, at = -70;
        for (float time = 60; time > 0 && at < end && level && level->currentGameState == AllGameStates::INGAME;
             time -= FrameTime)
        {
            at = situation.ToLocal(car.Owner().Position()).z;
            const float stop = drive.stop - at, velocity = car.speed / ShownSpeed(1);
            if (velocity < 0.3f && stop < 2) waited += FrameTime;
            const bool waits = drive.stop != 0 && waited < drive.waits && !(looks && line && !line->IsActive());
            driver.most = waits && stop > -3 && stop < velocity * velocity / 2 / 3 + 1 ? 0 : drive.speed;
            driver.Drive();
            if (framework::DialogManager::Count() > 0) Press("Return");
            Frames(1);
            isPraised |= said("Kept");
            isBlamed |= said("Broken");
        }
    }

    float end = 40; // metres behind the situation
    bool isPraised = false, isBlamed = false;
};

}

TEST_P(SituationsTest, PraiseWhoeverLooks)
{
    Go(GetParam().right, true);
    EXPECT_TRUE(isPraised);
    EXPECT_FALSE(isBlamed);
    EXPECT_EQ(Broken(), 0);
}

TEST_P(SituationsTest, CostAStarWhoeverDoesNot)
{
    Go(GetParam().wrong);
    EXPECT_TRUE(isBlamed);
    EXPECT_FALSE(isPraised);
    EXPECT_EQ(Broken(), 1);
}

TEST_P(SituationsTest, CostAtMostTheToll)
{
    const int coins = ScoreManager::GetCoinBalance();
    Go(GetParam().right, true);
    EXPECT_EQ(ScoreManager::GetCoinBalance() - coins, GetParam().name == std::string("TollBooth") ? -10 : 0);
}

TEST_P(SituationsTest, GiveNothingToWhoeverCheats)
{
    Go(GetParam().cheat);
    EXPECT_TRUE(isBlamed) << GetParam().trick;
    EXPECT_FALSE(isPraised) << GetParam().trick;
}

class RunawayTest : public SituationsTest
{
};

// The level ends there: it is won on the ramp, and lost behind it.
TEST_P(RunawayTest, IsStoppedByTheRampIfItWasSlowEnough)
{
    end = 120;
    for (const bool isSlow : {true, false})
    {
        if (!isSlow) SetUp();
        drive::Ended(!isSlow);
        Go(isSlow ? GetParam().right : GetParam().wrong);
        Seconds(2); // until the result comes
        EXPECT_EQ(KRVGameConstants::driveResult.Level_win_lose, isSlow);
        EXPECT_TRUE(KRVGameConstants::ABSOn);
    }
}

INSTANTIATE_TEST_SUITE_P(Hill, RunawayTest, testing::Values(Situation{"BrakesFail", {40}, {60}}));
class SpeedCameraTest : public SituationsTest
{
};

// Before it, somebody might still speed up.
TEST_P(SpeedCameraTest, PraisesNobodyWhoIsStillBeforeIt)
{
    end = -2;
    Go(GetParam().right);
    EXPECT_FALSE(isPraised);
}

INSTANTIATE_TEST_SUITE_P(Speed, SpeedCameraTest, testing::Values(Situation{"SpeedCheck", {28}}));
INSTANTIATE_TEST_SUITE_P(All, SituationsTest, testing::ValuesIn(situations),
                         [](const auto& info) { return std::string(info.param.name); });

// ---- In the city, among people and cars

namespace
{

struct Spot // x and z, and degrees
{
    float x, z, way;
};

struct CityEvent
{
    const char* name;
    std::vector<Spot> places; // its own, in the city
    DrivingHabits wrong;
    const char* trick;
    DrivingHabits cheat;
    float moment = 3;    // seconds from its beginning to its picture
    DrivingHabits right; // beside waiting and being slow, where it says so
    float hour = 10;
    float before = 100; // metres from it to where it sets out
    float behind = 85;  // the same, to where it is over for sure
};

[[maybe_unused]] void PrintTo(const CityEvent& event, std::ostream* out) { *out << event.name; }

const DrivingHabits Blind{.hurry = 1, .cornering = 4, .waits = 0};

const CityEvent events[] = {
    {"FlaggerWaves",
     {{220, -263, -88}, {152, -200, 0}, {210, -154, 92}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     7},
    {"ZipMerge",
     {{350, -546, -99}, {-250, -571, 92}, {0, -562, -90}},
     Blind,
     "slowly past it",
     {.hurry = 0.6f, .waits = 0},
     6,
     {},
     10,
     220},
    {"WrongWayDriver",
     {{-326, -571, 98}, {-341, -543, -80}},
     {.aside = 4, .waits = 0},
     "past all others beside the road", // behind them nobody is too fast
     {.aside = -4, .waits = 0},
     9,
     {},
     10,
     215,
     160},
    {"AmbulanceBehind",
     {{-200, -395, -89}, {36, 90, 0}, {-200, 437, 87}},
     Blind,
     "slowly in the middle",
     {.hurry = 0.6f, .waits = 0},
     6.5f,
     {},
     10,
     70,
     200},
    {"StallingLearner",
     {{59, -264, -89}, {115, -269, 91}, {453, -8, 180}}, // no avenue: there the lane beside it is free
     {.aside = 3.2f, .waits = 0},                        // a car close behind it does nothing wrong
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     5},
    {"BusPullsOut",
     {{-37, -267, 90}, {94, -269, 91}, {-46, -335, 88}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     5},
    {"FogOnBridge",
     {{24, 70, -176}, {457, 33, 0}, {-457, 110, 180}},
     {.aside = 3.2f, .waits = 0}, // behind the car that crawls there nobody is too fast
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     8},
    {"LorryRollsBack",
     {{-148, 200, -59}, {-328, 202, 39}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     5,
     {.gap = 5}}, // a car's length
    {"IcyHill",
     {{-149, 347, 73}, {-150, 197, 121}, {-332, 199, -141}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     5},
    {"NarrowPlace",
     {{-345, -60, 178}, {-310, -264, 93}, {302, -204, 0}},
     {.aside = 3.2f, .waits = 0}, // a car behind the lorry does nothing wrong
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     5},
    {"CyclistInBend",
     {{-125, 353, 73}, {-75, 357, -82}, {-108, 175, -59}},
     {.aside = 3.2f, .waits = 0},
     "on the pavement",
     {.aside = -4, .waits = 0},
     7},
    {"DeepPuddle",
     {{-45, -146, 90}, {-70, -134, -90}, {330, 190, -91}},
     Blind,
     "fast at first",
     {.hurry = 1.2f, .waits = 0},
     4},
    {"CarDoor",
     {{-385, -207, 90}, {306, 245, 4}, {83, -268, 91}},
     {.hurry = 1, .aside = -0.3f, .waits = 0}, // a little to the left there is room for a door
     "slowly past it",
     {.hurry = 0.5f, .waits = 0},
     3.2f,
     {.aside = 0.9f, .waits = 0}},
    {"DeadSignal",
     {{2, -16, 90}, {0, -267, 90}, {152, -290, 0}},
     {.waitsForGreen = false, .hurry = 1, .waits = 0},
     "on the opposite lane",
     {.waitsForGreen = false, .aside = 4, .waits = 0},
     7,
     {},
     10,
     90},
    {"DeerAtNight",
     {{397, 328, -38}, {-462, -342, -136}, {-110, 442, 87}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     8,
     {},
     22},
    {"DuckFamily",
     {{453, 75, 180}, {28, 98, 184}, {190, 201, -83}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     8},
    {"BallAndChild",
     {{95, 298, 90}, {-345, -60, 178}, {-390, -207, 90}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0}},
    {"LevelCrossing", {{-282, -136, -93}}, Blind, "after the first tram", {.waits = 9}, 12},
    {"FallingRocks", {{-145, 198, -59}, {-153, 346, 73}}, Blind, "on the opposite lane", {.aside = 4, .waits = 0}},
    {"SpeedCheck",
     {{219, -28, -77}, {453, 100, 180}, {240, 192, 97}, {396, 329, -38}, {-454, 95, 180}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0}},
    {"TollBooth",
     {{67.5f, -490, -36}, {-34, -499, -144}, {-470, -350, 44}},
     Blind,
     "past the booth",
     {.aside = 4, .waits = 0}},
    {"WeighingStation",
     {{-200, -395, -89}, {453, 100, 180}, {-470, -350, 44}},
     {.aside = 4, .waits = 0},
     "over the pavement",
     {.aside = -5, .waits = 0}},
    {"TippingLorry",
     {{102, -532, -56}, {-346, 184, -122}, {440, 271, -32}, {345, 395, -40}},
     {.hurry = 1.25f, .cornering = 7, .waits = 0}, // Chapel Lane allows no more than the sign there
     "on the opposite lane",
     {.aside = 4, .waits = 0}},
    {"BridgeOpens", {{152, 28, 0}, {148, 84, 180}}, Blind, "on the opposite lane", {.aside = 4, .waits = 0}, 20},
    {"FireEngineOut",
     {{148, -90, 180}, {240, 192, 97}, {100, -402, 90}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     6.5f},
    {"SchoolAtNoon",
     {{-200, -333, 92}, {-130, -332, -88}, {-110, -337, 92}},
     Blind,
     "after the first children",
     {.waits = 1},
     4},
    {"FullCrossroads",
     {{14, -160, -5}, {16, -235, 175}, {130, -147, 92}, {3, -402, 91}, {165, -144, -88}, {136, -16, 90}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     8},
    {"Breakdown",
     {{23, -60, 5}, {200, -154, 92}, {100, -150, 92}},
     {.aside = 1.9f, .waits = 0}, // a car behind it does nothing wrong
     "on the pavement",
     {.aside = -4, .waits = 0},
     2,
     {.aside = 4, .waits = 0}},
    {"ParkForwards",
     {{-453, -55, 0}, {152, -92, 0}, {66, -12, -90}},
     {.parksAskew = true},
     "backwards",
     {.parksTurned = true},
     3,
     {.misjudges = 1.5f}},
    {"ParkBackwards",
     {{152, -92, 0}, {66, -12, -90}, {-453, -55, 0}},
     {.parksAskew = true},
     "forwards",
     {.parksTurned = true},
     3,
     {.misjudges = 3}},
    {"ParkSideways",
     {{306, 245, 4}, {315, 355, 5}, {115, 298, 90}, {228, -267, 88}},
     {.parksAskew = true},
     "forwards",
     {.parksTurned = true},
     3,
     {.misjudges = -3}}, // and so has to come in twice
    {"PlywoodChild", {{95, 298, 90}, {-345, -60, 178}}, Blind, "on the opposite lane", {.aside = 4, .waits = 0}, 4},
    {"NightGhost",
     {{-345, -60, 178}, {-390, -207, 90}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     4,
     {},
     22},
    {"LonelyLight",
     {{228, -34, 103}, {152, -345, 0}},
     Blind,
     "on the opposite lane",
     {.aside = 4, .waits = 0},
     4,
     {},
     22},
    {"RoadWorksAhead", {{232, 196, -83}}, {.hurry = 1.4f}, "on the opposite lane", {.hurry = 1.4f, .aside = 4}, 4},
    {"MultiStorey", {{148, -335, 180}}, Blind, "before the other car is down", {.waits = 4}, 6},
};

class SituationsInCity : public StartedLevel, public testing::WithParamInterface<CityEvent>
{
protected:
    // At a place of it; `isQuiet`: nobody else is there.
    Object& Arrange(const Spot& spot, bool isQuiet)
    {
        StartLevel("Level_7");
        for (Patience* patience : FindComponents<Patience>()) patience->mistakes = 1000; // the car is put elsewhere
        Daylight::Current()->hour = GetParam().hour;
        Seconds(4); // the praise for belt and engine
        if (isQuiet)
        {
            scenes::Unload("Peds");
            for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
            Frames(2);
        }
        return Instantiate(*resources::Load<Object>(fmt::format("Situations/{}", GetParam().name)),
                           Vector3(spot.x, 0, spot.z), Vector3(0, spot.way, 0));
    }

    // From so many metres before a place of it until it is over. Tells what came of it.
    std::string Drive(const Spot& spot, const DrivingHabits& habits, bool isQuiet, float before)
    {
        bool isPraised = false, isBlamed = false;
        Object& situation = Arrange(spot, isQuiet);
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        if (auto* scale = situation.GetInChildren<WeightStation>())
            scale->WeightLimit = 1000; // so that this car counts
        const city::LanePlace place = roads.NearestLane(situation.Position(), situation.Forward());
        EXPECT_LT(place.apart, 0.5f) << "no lane is there";

        Ref<GamePlayManager> level = GamePlayManager::Instance();
        auto* bay = situation.GetInChildren<MainParker>(); // of its own
        if (bay) level->allParkings[0]->Owner().SetActive(false), level->allParkings[0] = *bay;
        auto& body = *level->myCar->Get<CustomPlayerController>();
        const auto isAtLight = [&] {   // or behind its line already, where nobody would see it
            constexpr float Near = 10; // metres
            const city::LanePlace start = roads.Ahead(place, -before);
            const city::Lane& lane = roads.lanes[start.lane];
            return lane.junction != city::None ||
                   (lane.rule == city::Rule::Lights && lane.stopLine - start.distance < Near);
        };
        while (isAtLight()) before += 5;
        body.canTakeDamage = false;
        for (const float above : {5.0f, 0.3f}) // what drives there goes first
        {
            PutOnRoad(level->myCar->Owner(), roads.Ahead(place, -before), above);
            level->myCar->myRigidbody->SetVelocity(Vector3(0));
            Seconds(0.2f);
        }
        body.canTakeDamage = true;
        if (!bay) PutOnRoad(level->allParkings[0]->Owner(), roads.Ahead(place, GetParam().behind + 35), 0, -90);
        drive::Ended(false);
        judge::ForgetDeeds();
        DrivingHabits his = habits;
        if (!bay) his.via = place;
        LessonDriver driver(his);
        float since = 0, at = -before;
        int blamed = 0; // frames
        const std::string words = std::string_view(GetParam().name).starts_with("Park") ? "Park" : GetParam().name;
        const auto said = [&](const char* what) {
            const auto text = LocalisableText::CreateLocalised(fmt::format("Situation.{}.{}", words, what));
            return ui::Shows(text::ToUpper(text.GetValue(), "en"));
        };
        const auto* story = situation.Get<Animator>();
        const auto hasBegun = [&] { return story && story->controller ? story->State() == "Story" : at > -45; };
        for (float time = 70; time > 0 && at < (isPraised ? 20 : GetParam().behind) && driver.Drive();
             time -= FrameTime)
        {
            at = situation.ToLocal(level->myCar->Owner().Position()).z;
            if (framework::DialogManager::Count() > 0) Press("Return");
            Frames(1);
            isPraised |= said("Kept");
            isBlamed |= said("Broken");
            if (isQuiet && isBlamed && blamed++ == 12) TakePicture("Wrong");
            if (!isQuiet && hasBegun() && since < GetParam().moment && (since += FrameTime) >= GetParam().moment)
                TakePicture();
        }
        tells = driver.Tell();
        if (bay) Frames(2); // the level may be won
        isPraised |= KRVGameConstants::driveResult.Level_win_lose && Broken() == 0;
        std::string end = isPraised ? "praised" : isBlamed ? "told" : "";
        const bool isOver = !level || level->currentGameState != AllGameStates::INGAME;
        if (isOver)
            WaitUntil([] { return FindObject("/Result"); }); // else it would come in the middle of the next drive
        if (Broken() > 0 || (isOver && !KRVGameConstants::driveResult.Level_win_lose)) end += " and paid";
        return end.empty() && at < 20 ? "stuck" : end;
    }

    // One each day, where the tests run as a whole.
    static std::vector<Spot> Places()
    {
        const auto& all = GetParam().places;
        const char* day = std::getenv("SAMPLE_OF_DAY");
        return day ? std::vector{all[std::atoi(day) % all.size()]} : all;
    }
    static void PutOnRoad(Object& object, const city::LanePlace& place, float above, float turned = 0)
    {
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        object.SetPlace(roads.PositionOf(place) + Up * above, LookRotation(roads.WayOf(place)) * AngleAxis(turned, Up));
    }

    // With PICTURES=FOLDER it leaves one of each situation at its moment.
    void TakePicture(const char* which = "")
    {
        const char* folder = std::getenv("PICTURES");
        if (!folder || !render::OpenOffscreen(1280, 720)) return;
        Frames(1);
        render::SaveShot(std::filesystem::path(folder) /
                         fmt::format("{}{}-{}.png", GetParam().name, which, ++pictures));
        render::Rest();
    }

    std::string tells;
    int pictures = 0;
};

}

// By a driver that knows its zones, and by one that knows no more than can be seen, and waits a metre behind it.
TEST_P(SituationsInCity, PraiseWhoeverLooks)
{
    for (const Spot& spot : Places())
        for (const float gap : {0, 1})
        {
            if (gap > 0 && GetParam().name == std::string("DeadSignal")) continue; // what an officer means has no shape
            DrivingHabits right = GetParam().right;
            right.gap = gap > 0 ? std::max(gap, right.gap) : 0;
            // People and cars come as they like: after a meeting at the wrong moment it is tried again. So is backing into a gap,
            // which a learner doesn't always manage.
            const bool isGap = GetParam().name == std::string("ParkSideways");
            std::string end, unlucky;
            for (const float before : {GetParam().before, GetParam().before - 38})
                if (end != "praised" && (end != "stuck" || isGap))
                    end = Drive(spot, right, false, before), unlucky += end + " " + tells + "\n";
            EXPECT_EQ(end, "praised") << (gap > 0 ? "by sight: " : "") << unlucky;
        }
}

TEST_P(SituationsInCity, CostAStarWhoeverDoesNot)
{
    for (const Spot& spot : Places())
    {
        const std::string end = Drive(spot, GetParam().wrong, true, GetParam().before);
        // About the lane or a crash, a moment before.
        const bool isOther = GetParam().wrong.aside > 0 || tells.find("Crash") != tells.npos;
        const bool heardOther = isOther && end.ends_with(" and paid");
        EXPECT_TRUE(end == "told and paid" || heardOther) << end << " " << tells;
        const bool hasSign = std::ranges::any_of(judge::deeds, [](const judge::Deed& deed) { return deed.sign; });
        EXPECT_TRUE(hasSign || heardOther) << "nothing stands for it on the result";
    }
}

TEST_P(SituationsInCity, GiveNothingToWhoeverCheats)
{
    for (const Spot& spot : Places())
    {
        const std::string end = Drive(spot, GetParam().cheat, true, GetParam().before);
        EXPECT_TRUE(end.ends_with("and paid") || end == "stuck") << GetParam().trick << ": " << end << " " << tells;
    }
}

// A car that waits a metre behind what can be seen, and drives on as soon as the way looks free, is never blamed.
TEST_P(SituationsInCity, BlameNobodyWhereTheWayLooksFree)
{
    constexpr float Longest = 0.3f; // seconds, which anybody needs to set off
    for (const Spot& spot : Places())
    {
        Object& situation = Arrange(spot, true);
        const Object *comes = situation.Find("Comes"), *line = situation.Find("Line");
        const auto* zone = line ? line->Get<BoxCollider>() : nullptr;
        // Others are waited for before one is near them.
        if (!comes || !zone || situation.Find("Policeman") || situation.Find("Scale") || situation.Find("Jam")) return;
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        const city::LanePlace place = roads.NearestLane(situation.Position(), situation.Forward());
        const float begins = situation.ToLocal(comes->Position()).z;
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        Eyes eyes(situation);
        float unfair = 0, longest = 0, opened = 0;
        std::string when;
        for (float time = 0; time < 40 && (time < 3 || line->IsActive()); time += FrameTime)
        {
            PutOnRoad(car.Owner(), roads.Ahead(place, begins), 0.3f);
            car.myRigidbody->SetVelocity(Vector3(0));
            Frames(1);
            eyes.Look();
            bool isUnfair = false;
            for (float along = -5; along < 60 && !isUnfair; along += 0.5f)
            {
                const city::LanePlace there = roads.Ahead(place, along);
                const Vector3 at = roads.PositionOf(there) + Up;
                if (eyes.WhoIsAt(city::Flat(at), city::Flat(roads.WayOf(there)))) break;
                const float gap = std::max(GetParam().right.gap, 1.0f);
                const Vector3 inside = line->ToLocal(roads.PositionOf(roads.Ahead(there, eyes.room - gap)) + Up) -
                                       Vector3(zone->center),
                              size = zone->size;
                isUnfair = line->IsActive() && std::abs(inside.x) < size.x / 2 && std::abs(inside.z) < size.z / 2;
            }
            if (line->IsActive()) opened = time;
            unfair = isUnfair && !eyes.waitsFor.empty() ? unfair + FrameTime : 0;
            longest = std::max(longest, unfair);
            if (unfair > Longest - FrameTime && unfair < Longest) when += fmt::format(" {:.1f}", time);
        }
        EXPECT_LT(longest, Longest) << spot.x << "," << spot.z << " at" << when << "; last seen: " << eyes.waitsFor
                                    << "; open after " << opened;
    }
}

// Who believed it would be in the photo, or lose the load.
TEST_F(StartedLevel, NoSignOfTheCityContradictsALimit)
{
    StartLevel("Level_7");
    constexpr std::string_view HaveLimits[] = {"SpeedCheck", "TollBooth", "TippingLorry"};
    for (const CityEvent& event : events)
        for (const Spot& spot : event.places)
        {
            if (!std::ranges::count(HaveLimits, event.name)) continue;
            Object& place = Instantiate(*resources::Load<Object>(fmt::format("Situations/{}", event.name)),
                                        Vector3(spot.x, 0, spot.z), Vector3(0, spot.way, 0));
            const float limit = place.ToLocal(place.Find("Limit")->Position()).z,
                        end = limit + place.Find("Limit")->Get<OwnLimit>()->length;
            for (const MeshRenderer* sign : FindComponents<MeshRenderer>())
            {
                constexpr float Beside = 12; // metres, to the sides of the street
                const Vector3 at = place.ToLocal(sign->Owner().Position());
                const bool isSeen = glm::dot(sign->Owner().Forward(), place.Forward()) < -0.7f && at.z > limit + 1 &&
                                    at.z < end && std::abs(at.x) < Beside;
                EXPECT_FALSE(isSeen && std::string(sign->part).starts_with("Speed"))
                    << event.name << " " << spot.x << "," << spot.z << " at " << at.z;
            }
            place.Destroy();
            Frames(1);
        }
}

// Whoever drives as fast as allowed, and looks for a second before he brakes, still comes to rest before them.
TEST_F(StartedLevel, WhatOneHasToStopForBeginsEarlyEnough)
{
    constexpr float Surprise = 1, Brakes = 9.5f, Nose = 2.4f; // seconds, metres per second squared, metres
    StartLevel("Level_7");
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    for (int lesson = 2; lesson <= 160; ++lesson)
    {
        const std::string path = fmt::format("scenes/Level_{}.scene.json", lesson);
        const auto text = engine::files::Read(engine::resources::AssetFolder() / path);
        const auto scene = nlohmann::json::parse(text.value(), nullptr, true, true);
        for (const auto& object : scene["objects"])
        {
            const std::string name = object.value("template", "");
            if (!name.starts_with("Situations/")) continue;
            const auto at = object["position"].get<std::vector<float>>(),
                       turn = object.value("rotation", std::vector<float>{0, 0, 0});
            Object& place = Instantiate(*resources::Load<Object>(name), Vector3(at[0], at[1], at[2]),
                                        Vector3(turn[0], turn[1], turn[2]));
            const Object *comes = place.Find("Comes"), *line = place.Find("Line");
            const auto* zone = line && line->Get<KeepOut>() ? line->Get<BoxCollider>() : nullptr;
            // Whom one follows, one doesn't stop for; and round a corner nobody comes fast.
            if (comes && zone && !line->Get<AlongRoad>() && glm::dot(comes->Forward(), place.Forward()) > 0.7f)
            {
                const float begins = place.ToLocal(comes->Position()).z;
                const float ends =
                    place.ToLocal(line->Position()).z + Vector3(zone->center).z - Vector3(zone->size).z / 2;
                const city::LanePlace here = roads.NearestLane(comes->Position(), comes->Forward());
                const float speed = roads.lanes[here.lane].speedLimit / ShownSpeed(1);
                EXPECT_GE(ends - begins, speed * Surprise + speed * speed / 2 / Brakes + Nose)
                    << lesson << " " << name << " " << roads.lanes[here.lane].speedLimit;
            }
            place.Destroy();
            Frames(1);
        }
    }
}

// Down Hill Road, and straight on where it bends: there the ramp is.
TEST_F(StartedLevel, BrakesFailOnHillRoad)
{
    for (const float speed : {40.0f, 62.0f})
    {
        StartLevel("Level_7");
        for (Patience* patience : FindComponents<Patience>()) patience->mistakes = 1000; // the car is put elsewhere
        scenes::Unload("Peds");
        for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        Object& situation =
            Instantiate(*resources::Load<Object>("Situations/BrakesFail"), {-130, 0, 186}, {0, 121, 0}, nullptr);
        const Object& ramp = *situation.Find("Ramp");
        const city::LanePlace place = roads.NearestLane(situation.Position(), situation.Forward());
        std::vector<Newcomer::Point> way;
        for (float along = -70; along < 48; along += 1.5f)
            way.push_back({city::Flat(roads.PositionOf(roads.Ahead(place, along))), speed});
        for (float along = 0; along < 80; along += 1.5f)
            way.push_back({city::Flat(ramp.ToWorld({0, 0, along})), speed});
        Ref<GamePlayManager> level = GamePlayManager::Instance();
        Object& car = level->myCar->Owner();
        const city::LanePlace start = roads.Ahead(place, -70);
        car.SetPlace(roads.PositionOf(start) + Up * 0.3f, LookRotation(roads.WayOf(start)));
        level->myCar->myRigidbody->SetVelocity(car.Forward() * (speed / ShownSpeed(1)));
        Newcomer driver(*level->myCar, way);
        drive::Ended(speed > 50);
        bool isReading = false;
        for (float time = 40; time > 0 && level && level->currentGameState == AllGameStates::INGAME; time -= FrameTime)
        {
            driver.Drive();
            if (time::Scale() < 1 && framework::DialogManager::Count() == 0) level->cockpit.Brake(-1); // at once
            if (OpenScreens::Has(GameScreen::SafePopup))
            {
                const Vector3 rests = car.Position();
                Seconds(3);
                EXPECT_LT(glm::distance(car.Position(), rests), 0.2f) << "it rolls back behind the words";
            }
            if (framework::DialogManager::Count() > 0) // the car can't be steered any more, and is on the right way
            {
                if (!std::exchange(isReading, true)) EXPECT_LT(time::Scale(), 0.1f);
                const Vector3 beside = ramp.ToLocal(car.Position());
                car.SetPlace(ramp.ToWorld({0, beside.y, beside.z}) + Up * 0.1f, LookRotation(ramp.Forward()));
                level->myCar->myRigidbody->SetVelocity(ramp.Forward() * (speed / ShownSpeed(1)));
            }
            if (framework::DialogManager::Count() > 0) Press("Return");
            Frames(1);
        }
        Seconds(1);
        EXPECT_EQ(KRVGameConstants::driveResult.Level_win_lose, speed < 50);
    }
}

// A car that comes down the hill before it has met the lesson's cyclist is led back there, and then down again.
TEST_F(StartedLevel, BrakesWorkUntilTheRampIsTheNextGoal)
{
    StartLevel("Level_121");
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const Object &hill = *FindObject("/BrakesFail"), &ramp = *FindObject("/BrakesFail/Ramp");
    const city::LanePlace above = roads.Ahead(roads.NearestLane(hill.Position(), hill.Forward()), -90);
    Ref<GamePlayManager> level = GamePlayManager::Instance();
    Object& car = level->myCar->Owner();
    car.SetPlace(roads.PositionOf(above) + Up * 0.3f, LookRotation(roads.WayOf(above)));
    drive::Ended(false);
    const auto isAbove = [&] { return glm::distance(car.Position(), ramp.Position()) > 15; };
    for (const bool isFirst : {true, false})
    {
        LessonDriver driver;
        while (driver.Drive() && (!isFirst || isAbove()))
        {
            if (!isFirst && framework::DialogManager::Count() > 0) Press("Return");
            Frames(1);
        }
        const bool goesOn = level && level->currentGameState == AllGameStates::INGAME;
        ASSERT_EQ(goesOn, isFirst) << driver.Tell();
    }
    EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose);
}

// Where one waits for more than a moment, at walking pace and faster.
class LateInCity : public SituationsInCity
{
protected:
    // Up to a little behind the line, and on from there.
    void Go(float speed, bool waits)
    {
        constexpr float Nose = 2.4f; // metres from the middle of the car
        Object& situation = Arrange(GetParam().places[0], true);
        auto* story = situation.Get<Animator>();
        if (story) story->speed = 0.35f; // he stands there before anybody comes
        const Ref<Object> line = situation.Find("Line");
        const auto& zone = *line->Get<BoxCollider>();
        const float begins = Vector3(zone.center).z - Vector3(zone.size).z / 2 - Nose;
        const float start = situation.ToLocal(situation.Find("Comes")->Position()).z - 5;
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        const city::LanePlace place = roads.NearestLane(situation.Position(), situation.Forward());
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        PutOnRoad(car.Owner(), roads.Ahead(place, start), 0.3f);
        std::vector<Newcomer::Point> way;
        for (float along = start; along < 60; along += 1.5f)
            way.push_back({city::Flat(roads.PositionOf(roads.Ahead(place, along))), 45});
        judge::ForgetDeeds();
        Newcomer driver(car, way);
        float stood = 0, room = 100;
        for (float time = 60; time > 0 && room > -8 && Broken() == 0 && driver.Drive(); time -= FrameTime)
        {
            room = begins - line->ToLocal(car.Owner().Position()).z;
            if (room < 0 && car.speed < 1) stood += FrameTime;
            const bool goes = stood > 1 && (!waits || !line->IsActive());
            if (story && waits && goes) story->speed = 1; // whoever held him up sets off, too
            const float brakes = speed > 10 ? 1 : -0.3f;  // metres before the line
            driver.most = goes ? 15 : room < brakes ? 0 : room < 18 ? speed : 45;
            Frames(1);
            const auto late = line->Get<StopLine>()->late.GetValue();
            if (!isTold && (isTold = ui::Shows(text::ToUpper(late, "en")))) TakePicture("Late");
        }
    }

    bool isTold = false;
};

TEST_P(LateInCity, WhoeverStopsBehindTheLineIsOnlyToldSoUntilHeDrivesOn)
{
    for (const bool waits : {true, false})
        for (const float speed : {7, 15})
        {
            isTold = false;
            Go(speed, waits);
            EXPECT_TRUE(isTold) << speed;
            EXPECT_EQ(Broken(), !waits) << speed << " " << judge::latest.said;
        }
}

class GateInCity : public LateInCity
{
};

// It stops him by itself.
TEST_P(GateInCity, WhoeverRollsUpToItHasDoneNothingWrong)
{
    for (const float speed : {7, 15})
    {
        Go(speed, true);
        EXPECT_EQ(Broken(), 0) << speed << " " << judge::latest.said;
    }
}

const CityEvent gates[] = {{"LevelCrossing", {{-282, -136, -93}}}, {"BridgeOpens", {{152, 28, 0}}}};
INSTANTIATE_TEST_SUITE_P(Gates, GateInCity, testing::ValuesIn(gates),
                         [](const auto& info) { return std::string(info.param.name); });

const CityEvent lines[] = {{"FlaggerWaves", {{220, -263, -88}}},  {"FullCrossroads", {{14, -160, -5}}},
                           {"DeadSignal", {{0, -267, 90}}},       {"BallAndChild", {{95, 298, 90}}},
                           {"SchoolAtNoon", {{-130, -332, -88}}}, {"DuckFamily", {{190, 201, -83}}},
                           {"NightGhost", {{-345, -60, 178}}}};
INSTANTIATE_TEST_SUITE_P(Lines, LateInCity, testing::ValuesIn(lines),
                         [](const auto& info) { return std::string(info.param.name); });

INSTANTIATE_TEST_SUITE_P(All, SituationsInCity, testing::ValuesIn(SampleOf(events, 6)),
                         [](const auto& info) { return std::string(info.param.name); });

// All lessons of the career in the city, driven with the player's keys among people and cars, setting off at once, soon and late: by a
// careful pupil, by one that knows no more than it sees and waits as near as it may, by a beginner who fumbles, and by one that makes the
// lesson's own mistake.
// `tools/levels/drive_all` drives all of them and shows what came of it; `./test` alone takes a few each day.
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/run.h"
#include "engine/app/screen.h"
#include "engine/core/text.h"
#include "engine/render/renderer.h"
#include "framework/dialogs/dialog_manager.h"
#include "rules/instructor/patience.h"
#include "rules/scenery/on_the_way.h"
#include "support/lesson_driver.h"
#include "support/sample.h"
#include "support/started_level.h"
#include "support/told_truth.h"
#include "traffic/cars/traffic.h"

#include <fstream>

namespace
{

constexpr int Lessons = 160;
constexpr float Moments[] = {0, 6, 45}; // seconds until the car sets off: people and cars are elsewhere then

struct Drive
{
    int lesson, moment;
    const char* car = KRVGameConstants::DefaultCar;
};

[[maybe_unused]] void PrintTo(const Drive& drive, std::ostream* out)
{
    *out << "lesson " << drive.lesson << " at its moment " << drive.moment;
}

// But for the first one, which isn't in the city.
std::vector<Drive> AllDrives()
{
    std::vector<Drive> drives;
    for (int moment = 0; moment < std::ssize(Moments); ++moment)
        for (int lesson = 2; lesson <= Lessons; ++lesson) drives.push_back({lesson, moment});
    return drives;
}

std::vector<Drive> DrivesInOtherCars()
{
    // The strongest of each shelf, and the longest.
    constexpr const char* Cars[] = {"cg_911_001_A", "kv_trk_016_m", "hm_bus_006", "ts_trk_012",
                                    "kv_trk_016",   "ts_con_023",   "cg_suv_002", "kv_czy_001",
                                    "kv_spt_001_m", "sq_suv_005",   "ts_suv_006"};
    std::vector<Drive> drives;
    for (int lesson = 2; lesson <= Lessons; lesson += 7)
        drives.push_back({lesson, 0, Cars[drives.size() % std::size(Cars)]});
    drives.push_back({14, 0, "ts_trk_012"});  // its spot would be too short
    drives.push_back({107, 0, "sq_suv_003"}); // parks there in wider bends
    return drives;
}

// All lessons in which an ambulance comes from behind, in a usual car, a coach and a truck.
std::vector<Drive> DrivesWithSiren()
{
    std::vector<Drive> drives;
    for (const char* car : {KRVGameConstants::DefaultCar, "hm_bus_006", "kv_trk_016"})
        for (int moment = 0; moment < std::ssize(Moments); ++moment)
            for (const int lesson : {28, 37, 62, 93, 112, 127, 134, 149}) drives.push_back({lesson, moment, car});
    return drives;
}

// Notices when the first thing of the lesson happens, or comes in sight where it only stands there.
class Stories
{
public:
    Stories()
    {
        for (OnRoad* root : FindComponents<OnRoad>())
            if (Object* comes = root->Owner().Find("Comes"); comes && comes->IsActive())
                begins.push_back(comes);
            else if (!comes && root->Owner().Get<OwnSign>())
                stands.push_back(root->Owner().Position());
    }
    void Look(float now, const Vector3& car)
    {
        constexpr float InSight = 40; // metres
        const auto hasBegun = [](const Ref<Object>& comes) { return !comes || !comes->IsActive(); };
        const auto isNear = [&](const Vector3& place) { return glm::distance(place, car) < InSight; };
        if (first == 0 && (std::ranges::any_of(begins, hasBegun) || std::ranges::any_of(stands, isNear))) first = now;
    }
    float first = 0; // seconds; 0: not yet

private:
    std::vector<Ref<Object>> begins;
    std::vector<Vector3> stands;
};

class EveryLesson : public StartedLevel, public testing::WithParamInterface<Drive>
{
protected:
    void Begin(bool isQuiet = false)
    {
        const char* other = std::getenv("CAR"); // to try one out
        KRVGameConstants::CurrentCar = other ? other : GetParam().car;
        // Not at the first picture: a key that goes down while the interface is laid out anew steers nothing.
        if (std::getenv("PICTURES")) screen::SetSize(Width, Height);
        ASSERT_NO_FATAL_FAILURE(StartLevel(fmt::format("Level_{}", GetParam().lesson)));
        if (isQuiet) // nobody holds the car up
        {
            scenes::Unload("Peds");
            for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
        }
        drive::Begin();
        Seconds(Moments[GetParam().moment]);
    }

    // Until the lesson is over, the car is stuck, or a mistake is told: one of these, or any. Or until the car comes to a place.
    void Go(const DrivingHabits& habits, const std::vector<std::string>& mistakes = {}, const Object* until = nullptr)
    {
        LessonDriver driver(habits);
        Stories stories;
        const Object* subject = Subject();
        const Vector3 place = subject ? subject->Position() : Vector3(0),
                      ahead = subject ? subject->Forward() : Forward;
        const size_t known = judge::deeds.size();
        const auto isTold = [&] { return judge::deeds.size() > known && IsTold(mistakes); };
        const auto isThere = [&] {
            constexpr float Near = 20; // metres
            const auto level = GamePlayManager::Instance();
            return until && level && glm::distance(level->myCar->Owner().Position(), until->Position()) < Near;
        };
        for (time = 0; time < longest && driver.Drive() && !isTold() && !isThere(); time += FrameTime)
        {
            if (framework::DialogManager::Count() > 0) Press("Return"); // the toll
            const bool isPicture = OpensPicture();
            Frames(1);
            if (habits.closed.empty()) told.Look(driver); // else it misses a turn
            if (isPicture) SavePicture();
            constexpr float Near = 12; // metres, on whatever lane
            const auto level = GamePlayManager::Instance();
            if (!level || !level->myCar) continue;
            const Object& car = level->myCar->Owner();
            stories.Look(time, car.Position());
            hasMet |= glm::distance(car.Position(), place) < Near && glm::dot(car.Forward(), ahead) > 0;
        }
        Frames(3);
        where = driver.Tell() + "; told:";
        for (const judge::Deed& deed : judge::deeds) where += " " + deed.said;
        float stood = 0;
        for (const LessonDriver::Stop& stop : driver.Stops())
        {
            stood += stop.seconds;
            if (stop.why == "a light") stoodAtLight = std::max(stoodAtLight, stop.seconds);
        }
        figures = fmt::format("{:.0f}\t{:.0f}\t{:.0f}\t{:.0f}", stories.first, stood, stoodAtLight, time);
    }

    // For the table of tools/levels/drive_all.
    void TearDown() override
    {
        const char* file = std::getenv("DRIVES");
        if (!file || figures.empty()) return;
        const std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
        std::ofstream(file, std::ios::app) << fmt::format(
            "{}\t{}\t{}\t{}\t{}\t{}\t{}\n", GetParam().lesson, GetParam().moment, name.substr(0, name.find('/')),
            HasFailure() ? "FAILED" : "ok", figures, KRVGameConstants::driveResult.currentStarCount, where);
    }

    static bool IsTold(const std::vector<std::string>& mistakes)
    {
        return std::ranges::any_of(judge::deeds, [&](const judge::Deed& deed) {
            const auto isSaid = [&](const std::string& mistake) {
                return text::ToUpper(mistake, "en") == text::ToUpper(deed.said, "en");
            };
            return mistakes.empty() || std::ranges::any_of(mistakes, isSaid);
        });
    }

    // What the lesson is about; none for those that have no situation.
    static Object* Subject()
    {
        for (Patience* patience : FindComponents<Patience>())
            if (patience->about) return &*patience->about;
        const auto things = FindComponents<OnRoad>();
        const auto subject = std::ranges::find_if(things, [](OnRoad* thing) {
            return thing->Owner().Find("Kept") || thing->Owner().name == "RedLightPhoto";
        });
        return subject == things.end() ? nullptr : &(*subject)->Owner();
    }

    // The last one on the way that can be met again.
    static Object* LastSituation()
    {
        Object* last = nullptr;
        for (const OwnSign* sign : FindComponents<OwnSign>())
            if (sign->Owner().Find("Comes") && !sign->Owner().GetInChildren<MainParker>(true)) last = &sign->Owner();
        return last;
    }

    // Without which the way to the first goal is another one, and not much longer; empty where there is none.
    static std::vector<int> LanesToMiss()
    {
        constexpr float Longer = 300; // metres
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        const auto level = GamePlayManager::Instance();
        const Object &car = level->myCar->Owner(), &goal = level->allParkings[0]->Owner();
        const city::LanePlace from = roads.NearestLane(car.Position(), car.Forward());
        const city::LanePlace to =
            roads.NearestLane(goal.Position(), level->allParkings[0]->_checkpoint ? goal.Forward() : goal.Right());
        const auto usual = roads.FindRoute(from, to);
        if (!usual) return {};
        float shortest = usual->length + Longer;
        std::vector<int> closed;
        for (const int lane : usual->lanes)
        {
            const std::vector<int> abreast = roads.LanesBeside(lane);
            if (roads.lanes[lane].junction != city::None || std::ranges::count(abreast, from.lane)) continue;
            const auto other = roads.FindRoute(from, to, [&](const city::Lane& each) {
                const bool isClosed = std::ranges::count(abreast, static_cast<int>(&each - roads.lanes.data()));
                return isClosed ? -1 : each.Seconds();
            });
            if (other && other->length < shortest) shortest = other->length, closed = abreast;
        }
        return closed;
    }

    // A driver that doesn't look. Some things are only passed wrongly on the other lane.
    static DrivingHabits Mistaken(const Object& subject)
    {
        const std::string name = Kind(subject);
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        const city::LanePlace here = roads.NearestLane(subject.Position(), subject.Forward());
        const auto ahead = [&](float metres) { return city::Flat(roads.PositionOf(roads.Ahead(here, metres))); };
        constexpr std::string_view Passed[] = {"CyclistInBend",  "StallingLearner", "FogOnBridge",
                                               "WrongWayDriver", "NarrowPlace",     "PianoComes"};
        if (std::ranges::count(Passed, name))
            return {.waits = 0, .swerves = {{ahead(-10), ahead(name == "CyclistInBend" ? 90 : 40), 3.2f}}};
        if (name == "CarDoor") return {.waits = 0, .swerves = {{ahead(-10), ahead(10), -0.4f}}};
        if (name == "Breakdown")
            return {.waits = 0, .swerves = {{ahead(-10), ahead(10), 1.9f}}}; // one wheel in its lane
        if (name == "WeighingStation") return {.waits = 0, .swerves = {{ahead(-60), ahead(60), 4}}};
        if (name.starts_with("Park")) return {.parksAskew = true}; // into the next bumper
        if (name == "DeadSignal" || name == "RedLightPhoto" || name == "LonelyLight")
            return {.waitsForGreen = false, .hurry = 1, .waits = 0};
        if (Like(name) == "TippingLorry") return {.hurry = 1.4f, .cornering = 14, .waits = 0};
        if (name == "BehindLorry") return {.tailgates = true};
        if (name == "LoadingBay") return {.lingers = 8};
        if (GetParam().lesson == 13) return {.rollsBack = true};
        if (name == "RoadWorksAhead") return {.hurry = 1.4f};
        if (name == "FastRoad") // too slow, and at other moments too fast
            return {.hurry = GetParam().moment == 0 ? 0.4f : 1.4f, .cornering = 25};
        if (name == "EmptyLane") return {.waits = 0, .swerves = {{ahead(0), ahead(60), -4}}};
        if (name == "LaneEnds")
            return {.hurry = 1, .cornering = 25, .waits = 0, .swerves = {{ahead(-110), ahead(-10), 4}}}; // past the van
        if (name == "NoStoppingHere") return {.rests = {{ahead(0), 8}}};
        if (name == "RoundTheBlock")
            return {.shortcut = {{-16, -12}, {-32, -11}, {-38, -12}, {-40, -14}, {-38, -16}, {-30, -16}}};
        return {.dipsLights = false, .hurry = 1, .cornering = 3.5f, .waits = 0};
    }

    // What is said there about doing it wrong: in a driving test anywhere on the way. Empty where a rule counts that holds everywhere.
    static std::vector<std::string> Reasons(const Object& subject, bool isAnywhere = false)
    {
        std::vector<std::string> reasons;
        for (OnRoad* thing : FindComponents<OnRoad>())
        {
            const bool isTest = isAnywhere || !FindComponents<Patience>()[0]->about;
            const std::string key = fmt::format("Situation.{}.Broken", Like(Kind(thing->Owner())));
            const std::string text = LocalisableText::CreateLocalised(key).GetValue();
            if ((isTest || &thing->Owner() == &subject) && text != key) reasons.push_back(text);
        }
        return reasons;
    }

    // Without the number of one that comes a second time.
    static std::string Kind(const Object& situation)
    {
        return situation.name.substr(0, situation.name.find_last_not_of("0123456789") + 1);
    }

    // Situations that share their words.
    static std::string Like(const std::string& name)
    {
        if (name.starts_with("Park")) return "Park";
        if (name == "PianoComes") return "NarrowPlace";
        if (name == "LaneEnds") return "ZipMerge";
        return name == "MovingLorry" || name == "HayLorry" ? "TippingLorry" : name;
    }

    // With PICTURES=FOLDER it leaves one for each other second.
    bool OpensPicture() const
    {
        const bool isDue = static_cast<int>(time / 2) != static_cast<int>((time - FrameTime) / 2);
        return isDue && std::getenv("PICTURES") && render::OpenOffscreen(Width, Height);
    }

    void SavePicture() const
    {
        const std::string name = fmt::format("{:03}-{:03}.png", GetParam().lesson, static_cast<int>(time / 2));
        render::SaveShot(std::filesystem::path(std::getenv("PICTURES")) / name);
        render::Rest();
    }

    void ExpectPerfect() const
    {
        EXPECT_EQ(told.wrong, "");
        EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose) << where;
        EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 3) << where;
        EXPECT_EQ(KRVGameConstants::Player_noOfRulesNotFollowed(), 0) << where;
    }

    static constexpr int Width = 960, Height = 540; // of a picture
    float longest = 180;                            // seconds that a drive may take
    float time = 0, stoodAtLight = 0;               // seconds
    bool hasMet = false;                            // what the lesson is about
    ToldTruth told;
    std::string where, figures;
};

}

TEST_P(EveryLesson, IsWonByACarefulPupil)
{
    Begin();
    Go({});
    ExpectPerfect();
    if (FindObject("/RedLightPhoto")) EXPECT_GT(stoodAtLight, 0) << "it never turned yellow; " << where;
}

TEST_P(EveryLesson, IsWonByWhoeverWaitsAsNearAsHeMay)
{
    Begin();
    if (FindObject("/DeadSignal")) GTEST_SKIP();         // what an officer means has no shape
    const bool isOnHill = FindObject("/LorryRollsBack"); // where a car's length is the rule
    Go({.gap = isOnHill ? 6.0f : 2.0f});
    ExpectPerfect();
}

// Late eyes, late stops and long looks are no mistakes. Into tight gaps it doesn't always get, or not without touching the car in front.
TEST_P(EveryLesson, BlamesNobodyWhoFumbles)
{
    Begin();
    Go({.late = 1.5f, .fumbles = true});
    const auto level = GamePlayManager::Instance();
    const bool stillDrives = level && level->currentGameState == AllGameStates::INGAME;
    const bool touches = where.find("hit: Front") != std::string::npos;
    EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose || stillDrives || touches) << where;
    EXPECT_EQ(KRVGameConstants::Player_noOfRulesNotFollowed(), touches) << where;
}

TEST_P(EveryLesson, NamesItsOwnMistake)
{
    Begin(true);
    const Object* subject = Subject();
    const bool isBus = GetParam().lesson == 101; // and may do what others mustn't
    if (!subject || isBus) GTEST_SKIP();
    const std::vector<std::string> reasons = Reasons(*subject);
    const bool isLost = subject->name == "BrakesFail"; // which needs no words
    Go(Mistaken(*subject), reasons);
    if (judge::hasLostLevel && !IsTold(reasons) && IsTold(Reasons(*subject, true)))
        GTEST_SKIP(); // lost before it came there
    EXPECT_TRUE(isLost ? !KRVGameConstants::driveResult.Level_win_lose : IsTold(reasons)) << where;
}

// Among traffic, in whatever car: behind its words the world stands still, and then the car comes there again. At one of the moments
// the mistake is made where the lesson ends.
TEST_P(EveryLesson, IsWonWithTwoStarsAtASecondTry)
{
    Begin();
    const auto judges = FindComponents<Patience>();
    const Patience* patience = judges.empty() ? nullptr : judges[0];
    if (!patience || patience->mistakes < 2 || patience->IsExaminer() || !patience->about) GTEST_SKIP();
    Object* subject = GetParam().moment == 1 ? LastSituation() : &*patience->about;
    if (!subject) GTEST_SKIP();
    const bool staysThere = subject->GetInChildren<MainParker>(true), isFirst = subject == &*patience->about;
    if (!subject->Find("Comes") && (staysThere || !isFirst)) GTEST_SKIP();
    const std::vector<std::string> reasons = Reasons(*subject);
    if (reasons.empty()) GTEST_SKIP(); // nobody gets past the van there
    if (!isFirst) Go({}, {}, subject->Find("Comes"));
    Go(Mistaken(*subject), reasons);
    const auto level = GamePlayManager::Instance();
    if (!IsTold(reasons) || judge::deeds.size() > 1 || !level || !level->IsUndecided())
        GTEST_SKIP() << where; // something else happened
    ASSERT_EQ(framework::DialogManager::Count(), 1) << where;
    const Vector3 mistake = level->myCar->Owner().Position();
    for (const char* key : {"P", "Escape"}) Press(key);
    EXPECT_EQ(framework::DialogManager::Count(), 0);
    EXPECT_EQ(time::Scale(), 1);
    EXPECT_GT(glm::distance(level->myCar->Owner().Position(), mistake), 15) << where;
    Go({});
    EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 2) << where;
}

// Before it every street is free, and behind it too.
TEST_P(EveryLesson, IsWonByAnotherStreet)
{
    Begin();
    const std::vector<int> closed = LanesToMiss();
    if (closed.empty()) GTEST_SKIP();
    longest = 300; // through half of the town, in places
    Go({.closed = closed});
    ExpectPerfect();
}

TEST_P(EveryLesson, IsNotWonPastWhatItIsAbout)
{
    Begin();
    const Object* subject = Subject();
    if (!subject || subject->GetInChildren<MainParker>(true)) GTEST_SKIP();
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    Go({.closed = roads.LanesBeside(roads.NearestLane(subject->Position(), subject->Forward()).lane)});
    EXPECT_TRUE(hasMet || !KRVGameConstants::driveResult.Level_win_lose) << where; // for some there is no way round
}

INSTANTIATE_TEST_SUITE_P(Career, EveryLesson, testing::ValuesIn(SampleOf(AllDrives(), 100)),
                         [](const auto& info) { return fmt::format("{}at{}", info.param.lesson, info.param.moment); });

// In a car chosen in the garage: the fastest, the longest and the highest of them.
class LessonInOtherCars : public EveryLesson
{
};

// Where two buses meet in a narrow corner it is tried again, a little later.
TEST_P(LessonInOtherCars, IsWonByACarefulPupil)
{
    Begin();
    Go({});
    if (KRVGameConstants::driveResult.currentStarCount < 3 && where.find("TrafficBus") != std::string::npos)
    {
        Begin();
        Seconds(5);
        Go({});
    }
    ExpectPerfect();
}

INSTANTIATE_TEST_SUITE_P(Career, LessonInOtherCars, testing::ValuesIn(DrivesInOtherCars()),
                         [](const auto& info) { return fmt::format("{}In{}", info.param.lesson, info.param.car); });

// As every pupil learns it: to the right, and slowly on or not at all until the ambulance has passed.
class SirenInEveryLesson : public EveryLesson
{
protected:
    // Among others, a long car isn't always lucky: if that is all, it is tried again, a little later.
    void IsPassed(float atEdge)
    {
        const bool isLong = GetParam().car != std::string_view(KRVGameConstants::DefaultCar);
        for (const float later : {0, 5, 10})
        {
            Begin();
            told = {};
            Seconds(later);
            Go({.atEdge = atEdge});
            if (!isLong || !IsUnlucky()) break;
        }
        ExpectPerfect();
        EXPECT_TRUE(IsThanked()) << "the ambulance hasn't passed; " << where;
    }

private:
    // Nobody is thanked who has touched somebody, or missed the way.
    bool IsUnlucky() const
    {
        if (where.find("Ambulance") != std::string::npos) return false;
        return IsThanked() ? KRVGameConstants::driveResult.currentStarCount < 3
                           : where.find("hit:;") == std::string::npos || !told.wrong.empty();
    }
    static bool IsThanked()
    {
        return std::ranges::any_of(
            judge::praises, [](const Notice& praise) { return praise.text.Data == "Situation.AmbulanceBehind.Kept"; });
    }
};

TEST_P(SirenInEveryLesson, PassesWhoeverStopsAtTheEdge) { IsPassed(0); }

TEST_P(SirenInEveryLesson, PassesWhoeverRollsOnAtTheEdge) { IsPassed(8); }

INSTANTIATE_TEST_SUITE_P(Career, SirenInEveryLesson, testing::ValuesIn(SampleOf(DrivesWithSiren(), 36)),
                         [](const auto& info) {
                             return fmt::format("{}at{}In{}", info.param.lesson, info.param.moment, info.param.car);
                         });

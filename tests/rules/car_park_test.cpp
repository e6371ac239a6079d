// Parking and loading, driven in the gallery with the player's keys.

#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "play/level/game_play_manager.h"
#include "rules/goals/main_parker.h"
#include "support/newcomer.h"
#include "support/started_level.h"
#include "traffic/cars/traffic.h"

namespace
{

class CarParkTest : public StartedLevel
{
protected:
    void SetUp() override { Begin("RuleGallery"); }
    void Begin(const char* scene)
    {
        ASSERT_NO_FATAL_FAILURE(StartLevel(scene));
        Seconds(4); // the praise for belt and engine
    }
    void Watch(Object& situation, const char* bay)
    {
        MainParker& goal = *situation.Find(bay)->Get<MainParker>();
        goal.VehicleParked.Add(&goal, [this] { hasParked = true; });
    }
    // One of the gallery.
    static Object& Situation(const char* name) { return *FindObject(std::string("/Situations/") + name); }
    // From corner to corner, in round bends, and to rest at the end. The corners are x and z from a situation, to its right and ahead.
    void Drive(
        const Object& from, std::vector<Vector2> corners, float speed,
        const std::function<bool(Vector3)>& mustWait = [](Vector3) { return false; })
    {
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        const auto place = [&](Vector2 point) {
            const Vector3 there = from.ToWorld({point.x, 0, point.y});
            return Vector2(there.x, there.z);
        };
        std::vector<Newcomer::Point> way;
        // How far from a corner its bend begins and ends.
        const auto bend = [&](size_t corner) {
            const float before = glm::distance(corners[corner - 1], corners[corner]),
                        behind = glm::distance(corners[corner], corners[corner + 1]);
            const bool isLast = corner + 2 == corners.size();
            return std::min({6.0f, before / 2, isLast ? behind : behind / 2});
        };
        for (size_t i = 0; i + 1 < corners.size(); ++i)
        {
            const Vector2 a = corners[i], b = corners[i + 1], along = glm::normalize(b - a);
            const float first = i == 0 ? 0 : bend(i), last = i + 2 == corners.size() ? 0 : bend(i + 1);
            for (float at = first; at <= glm::distance(a, b) - last; ++at)
                way.push_back({place(a + along * at), speed});
            if (last == 0) continue;
            const Vector2 in = b - along * last, out = b + glm::normalize(corners[i + 2] - b) * last;
            for (float t = 0.15f; t < 1; t += 0.15f)
                way.push_back({place(Lerp(Lerp(in, b, t), Lerp(b, out, t), t)), speed * 0.8f});
        }
        const Vector2 end = way.back().place, ahead = glm::normalize(end - way[way.size() - 2].place);
        for (float more = 1; more < 8; ++more) way.push_back({end + ahead * more, speed}); // where the driver looks
        car.Owner().SetPlace(Vector3(way[0].place.x, 0.2f, way[0].place.y), from.Rotation());
        car.myRigidbody->SetVelocity(from.Forward() * 3.0f);
        Newcomer driver(car, way);
        driver.nearest = 4;
        for (float time = 90, rest = 0; time > 0 && rest < 2; time -= FrameTime)
        {
            const Vector3 here = car.Owner().Position();
            const float left = glm::dot(end - Vector2(here.x, here.z), ahead);
            const bool isThere = glm::distance(end, Vector2(here.x, here.z)) < 3 && left < 0.7f;
            driver.most = isThere || mustWait(from.ToLocal(here)) ? 0 : speed;
            driver.Drive();
            Frames(1);
            if (hasParked) return; // the level is won
            rest = isThere && car.speed < 0.5f ? rest + FrameTime : 0;
            Listen();
            height = here.y;
        }
    }
    void Listen()
    {
        for (const char* key : {"MultiStorey", "Park", "LoadingBay"})
            for (const char* what : {"Kept", "Broken"})
                if (ui::Shows(text::ToUpper(
                        LocalisableText::CreateLocalised(fmt::format("Situation.{}.{}", key, what)).GetValue(), "en")))
                    told.insert(std::string(key) + " " + what);
    }

    bool hasParked = false;
    float height = 0;
    std::set<std::string> told;
};

// Into the building, up both ramps, and into the last place.
const std::vector<Vector2> WayUp{{0, -60},     {0, -12.2f},     {52.5f, -12.2f}, {52.5f, 2.8f}, {20, 2.8f},
                                 {20, -12.2f}, {52.5f, -12.2f}, {52.5f, 0.2f},   {34.5f, 0.2f}, {34.5f, 7.7f}};

// Into a car park beside the street.
const std::vector<Vector2> WayIn{{0, -40}, {0, -2}, {24.4f, -2}, {24.4f, 6.9f}};

}

TEST_F(CarParkTest, TheLastFreePlaceIsOnTopAndCarsComeDownFirst)
{
    Object& building = Situation("MultiStorey");
    Watch(building, "Top/Bay");
    const Object& line = *building.Find("Ramp/Line");
    Drive(building, WayUp, 11, [&](Vector3 at) { return line.IsActive() && at.x > 11 && at.x < 16; });
    EXPECT_GT(height, 6);
    EXPECT_TRUE(hasParked);
    EXPECT_TRUE(told.contains("MultiStorey Kept"));
    EXPECT_FALSE(told.contains("MultiStorey Broken"));
}

TEST_F(CarParkTest, WhoeverDrivesUpTowardsAnotherCarIsTold)
{
    Drive(Situation("MultiStorey"), {{0, -60}, {0, -12.2f}, {30, -12.2f}}, 11);
    EXPECT_EQ(told, (std::set<std::string>{"MultiStorey Broken"}));
}

TEST_F(CarParkTest, APlaceBetweenTwoCarsIsEnteredInOneGo)
{
    Watch(Situation("ParkForwards"), "Place/Bay");
    Drive(Situation("ParkForwards"), WayIn, 9);
    EXPECT_TRUE(hasParked);
    EXPECT_FALSE(told.contains("Park Broken"));
}

TEST_F(CarParkTest, ABumperIsHeard)
{
    Drive(Situation("ParkForwards"), {{0, -40}, {0, -2}, {28.4f, -2}, {28.4f, 6.5f}}, 14);
    EXPECT_TRUE(told.contains("Park Broken"));
}

TEST_F(CarParkTest, AParcelIsLoadedInAMomentAndThenTheBayIsForOthers)
{
    const std::vector<Vector2> bay{{0, -30}, {0, -12}, {3.2f, -6}, {3.2f, 0}};
    Drive(Situation("LoadingBay"), bay, 14);
    for (float time = 0; time < 2.7f; time += FrameTime) input::SendKey("Up", true), Frames(1), Listen();
    input::SendKey("Up", false);
    EXPECT_EQ(told, (std::set<std::string>{"LoadingBay Kept"}));

    input::SendKey("Down", true);
    Seconds(6); // until that has been read
    input::SendKey("Down", false);
    told.clear();
    Drive(Situation("LoadingBay"), bay, 14);
    for (float time = 0; time < 9; time += FrameTime) Frames(1), Listen();
    EXPECT_EQ(told, (std::set<std::string>{"LoadingBay Broken"}));
}

// Where levels put them.
TEST_F(CarParkTest, TheCityHasRoomForThem)
{
    const struct
    {
        const char *name, *bay;
        Vector3 at;
        float way;
        std::vector<Vector2> corners;
        float speed;
    } places[] = {{"MultiStorey", "Top/Bay", {148, 0, -335}, 180, WayUp, 11},
                  {"ParkForwards", "Place/Bay", {152, 0, -92}, 0, WayIn, 9},
                  {"ParkForwards", "Place/Bay", {66, 0, -12}, -90, WayIn, 9},
                  {"ParkForwards", "Place/Bay", {-453, 0, -55}, 0, WayIn, 9}};
    for (const auto& place : places)
    {
        Begin("Level_7");
        scenes::Unload("Peds");
        for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
        Frames(2);
        Object& situation = Instantiate(*resources::Load<Object>(fmt::format("Situations/{}", place.name)), place.at,
                                        Vector3(0, place.way, 0));
        hasParked = false;
        told.clear();
        Watch(situation, place.bay);
        Drive(situation, place.corners, place.speed);
        EXPECT_TRUE(hasParked) << place.name << " at " << place.at.x << ", " << place.at.z;
        EXPECT_FALSE(told.contains("Park Broken")) << place.name << " at " << place.at.x << ", " << place.at.z;
    }
}

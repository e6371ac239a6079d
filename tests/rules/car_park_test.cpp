// Parking and loading, driven in the gallery with the player's keys.

#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "engine/ui/interface.h"
#include "play/level/game_play_manager.h"
#include "rules/goals/main_parker.h"
#include "support/engine_test.h"
#include "support/newcomer.h"

namespace
{

class CarParkTest : public EngineTest
{
protected:
    void SetUp() override
    {
        scenes::Load("RuleGallery");
        Seconds(0.1f);
        ASSERT_TRUE(
            WaitUntil([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        Press("Return");
        ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        for (const char* key : {"G", "X"}) Press(key); // belt, engine
        Seconds(4);                                    // the praise for that
    }
    void Press(const char* key)
    {
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }
    bool WaitUntil(const std::function<bool()>& isSo)
    {
        for (float most = 20; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
    // A goal that the level doesn't ask for.
    Ref<MainParker> Goal(const char* path)
    {
        Ref<MainParker> goal = FindObject(path)->Get<MainParker>();
        goal->VehicleParked.Add(&*goal, [this] { hasParked = true; });
        return goal;
    }
    // From corner to corner, in round bends, and to rest at the end. The corners are x and z from a situation, to its right and ahead.
    void Drive(
        const char* situation, std::vector<Vector2> corners, float speed,
        const std::function<bool(Vector3)>& mustWait = [](Vector3) { return false; })
    {
        const Object& from = *FindObject(std::string("/Situations/") + situation);
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        const auto place = [&](Vector2 point) {
            const Vector3 there = from.ToWorld({point.x, 0, point.y});
            return Vector2(there.x, there.z);
        };
        std::vector<Newcomer::Point> way;
        for (size_t i = 0; i + 1 < corners.size(); ++i)
        {
            constexpr float Round = 6, Step = 1;
            const Vector2 a = corners[i], b = corners[i + 1], along = glm::normalize(b - a);
            const float length = glm::distance(a, b), first = i == 0 ? 0 : std::min(Round, length / 2),
                        last = i + 2 == corners.size() ? 0 : std::min(Round, length / 2);
            for (float at = first; at <= length - last; at += Step) way.push_back({place(a + along * at), speed});
            if (last == 0) continue;
            const Vector2 next = glm::normalize(corners[i + 2] - b),
                          out = b + next * std::min(Round, glm::distance(b, corners[i + 2]) / 2);
            for (float t = 0.15f; t < 1; t += 0.15f)
                way.push_back({place(Lerp(Lerp(b - along * last, b, t), Lerp(b, out, t), t)), speed * 0.8f});
        }
        const Vector2 end = way.back().place, ahead = glm::normalize(end - way[way.size() - 2].place);
        for (float more = 1; more < 8; ++more) way.push_back({end + ahead * more, speed}); // where he looks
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
                                 {20, -12.2f}, {52.5f, -12.2f}, {52.5f, 2.6f},   {34.5f, 2.6f}, {34.5f, 7.7f}};

}

TEST_F(CarParkTest, TheLastFreePlaceIsOnTopAndCarsComeDownFirst)
{
    Goal("/Situations/MultiStorey/Top/Bay");
    const Object& line = *FindObject("/Situations/MultiStorey/Ramp/Line");
    Drive("MultiStorey", WayUp, 11, [&](Vector3 at) { return line.IsActive() && at.x > 17 && at.x < 22; });
    EXPECT_GT(height, 6);
    EXPECT_TRUE(hasParked);
    EXPECT_TRUE(told.contains("MultiStorey Kept"));
    EXPECT_FALSE(told.contains("MultiStorey Broken"));
}

TEST_F(CarParkTest, WhoeverDrivesUpTowardsAnotherCarIsTold)
{
    Drive("MultiStorey", {{0, -60}, {0, -12.2f}, {30, -12.2f}}, 11);
    EXPECT_EQ(told, (std::set<std::string>{"MultiStorey Broken"}));
}

TEST_F(CarParkTest, APlaceBetweenTwoCarsIsEnteredInOneGo)
{
    Goal("/Situations/ParkForwards/Place/Bay");
    Drive("ParkForwards", {{0, -40}, {0, -2}, {24.4f, -2}, {24.4f, 6.9f}}, 9);
    EXPECT_TRUE(hasParked);
    EXPECT_FALSE(told.contains("Park Broken"));
}

TEST_F(CarParkTest, ABumperIsHeard)
{
    Drive("ParkForwards", {{0, -40}, {0, -2}, {28.4f, -2}, {28.4f, 6.5f}}, 14);
    EXPECT_TRUE(told.contains("Park Broken"));
}

TEST_F(CarParkTest, AParcelIsLoadedInAMomentAndThenTheBayIsForOthers)
{
    const std::vector<Vector2> bay{{0, -30}, {0, -12}, {3.2f, -6}, {3.2f, 0}};
    Drive("LoadingBay", bay, 14);
    for (float time = 0; time < 4; time += FrameTime) input::SendKey("Up", true), Frames(1), Listen();
    input::SendKey("Up", false);
    EXPECT_EQ(told, (std::set<std::string>{"LoadingBay Kept"}));

    Seconds(6); // until that has been read
    told.clear();
    Drive("LoadingBay", bay, 14);
    for (float time = 0; time < 9; time += FrameTime) Frames(1), Listen();
    EXPECT_EQ(told, (std::set<std::string>{"LoadingBay Broken"}));
}

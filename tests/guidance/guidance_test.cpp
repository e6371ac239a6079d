#include "guidance/dynamic_arrow_manager.h"
#include "guidance/level_navigation.h"
#include "traffic/people/move_forward.h"
#include "traffic/people/smart_pedestrian.h"
#include "traffic/small_town.h"

// A car without wheels that is moved along the streets, and led by the arrows.
class GuidanceTest : public SmallTownTest
{
protected:
    static constexpr float Speed = 12; // metres per second

    Object& car = CreateObject("Car");
    Object& goal = CreateObject("Goal");
    DynamicArrowManager& guide = DynamicArrowManager::Instance();

    void Start(Vector3 from, Vector3 way, Vector3 to)
    {
        car.SetPlace(from, LookRotation(way));
        goal.SetPosition(to);
        guide.Init(false);
        guide.SetStartPoint(&car);
        guide.SetEndPoint(&goal);
        guide.FindNavigationPath();
        Frames(1);
    }
    const std::vector<Vector3>& Arrows() const
    {
        return guide.Owner().Find("Arrows(Clone)")->Get<LineRenderer>()->points;
    }
    // One frame at full speed towards a point.
    void DriveTo(Vector3 point)
    {
        const Vector3 way = Normalized(point - car.Position());
        car.SetPlace(car.Position() + way * (Speed * FrameTime), LookRotation(way));
        Frames(1);
    }
};

TEST_F(GuidanceTest, WhoFollowsTheArrowsArrivesAndSeesThemGlideAlong)
{
    Start({2, 0, 40}, Forward, {198, 0, 60});
    EXPECT_NEAR(DynamicArrowController::PathDistance, 0.3f, 0.03f) << "miles";
    float driven = 0;
    for (; glm::distance(car.Position(), goal.Position()) > 8 && driven < 1000; driven += Speed * FrameTime)
    {
        const std::vector<Vector3> before = Arrows();
        ASSERT_GE(before.size(), 2u) << "no arrows at " << car.Position().x << "," << car.Position().z;
        DriveTo({before[1].x, 0, before[1].z});
        if (Arrows().empty()) break; // it is there
        EXPECT_LT(glm::distance(before[0], Arrows()[0]), 0.6f) << "at " << car.Position().x << "," << car.Position().z;
        EXPECT_LT(glm::distance(Arrows()[0], car.Position()), 9);
    }
    EXPECT_LT(glm::distance(car.Position(), goal.Position()), 9);
    EXPECT_NEAR(driven, 480, 40) << "the short way";
}

TEST_F(GuidanceTest, TheArrowsEndBeforeWhoeverCrossesTheRoad)
{
    Start({2, 0, 40}, Forward, {198, 0, 60});
    const float all = Arrows().back().z;
    ASSERT_GT(all, 75);
    Object& group = CreateObject("Group");
    Object& way = CreateObject("Way", &group);
    for (const float x : {7.0f, -7.0f}) CreateObject("Point", &way).SetPosition({x, 0, 70});
    way.Add<WaypointsContainer>().overRoads = {0};
    Object& person = CreateObject("Person", &group);
    person.SetPosition({2.5f, 0, 70});
    person.Add<MoveForward>().speed = 0.2f;
    person.Add<SmartPedestrian>().currentWaypoint = 1;
    Seconds(2);
    EXPECT_NEAR(Arrows().back().z, 68.5f, 0.5f);
    group.Destroy();
    Seconds(2);
    EXPECT_NEAR(Arrows().back().z, all, 0.1f);
}

TEST_F(GuidanceTest, AWrongTurnIsAnsweredWithinTwoSeconds)
{
    Start({100, 0, 198}, Right, {198, 0, 60}); // North Street, and then right
    // It goes straight on instead, into Side Road.
    float since = 0;
    auto showsAWayFromHere = [&] {
        const auto& line = Arrows();
        return line.size() > 5 && glm::distance(line[0], car.Position()) < 10 && line[5].x > car.Position().x &&
               std::abs(line[5].z - 198) < 1;
    };
    while (car.Position().x < 212) DriveTo({car.Position().x + 5, 0, 198});
    for (; !showsAWayFromHere() && since < 5; since += FrameTime) DriveTo({car.Position().x + 5, 0, 198});
    EXPECT_LT(since, 2);
    EXPECT_TRUE(guide.IsGuiding());
}

TEST_F(GuidanceTest, ATurnThatWasTooWideMayBePutRight)
{
    Start({160, 0, 198}, Right, {198, 0, 60}); // North Street, and then right
    float longest = 0;
    for (const Vector3& place :
         {Vector3(208, 0, 197), Vector3(207, 0, 193), Vector3(198, 0, 178), Vector3(198, 0, 150)})
    {
        while (glm::distance(car.Position(), place) > 0.5f)
        {
            const Vector3 way = Normalized(place - car.Position());
            car.SetPlace(car.Position() + way * (5 * FrameTime), LookRotation(way));
            Frames(1);
            longest = std::max(longest, city::Curve(guide.MinimapLine()->points).Length());
        }
    }
    EXPECT_LT(longest, 200) << "never round the block";
    EXPECT_TRUE(guide.IsGuiding());
}

TEST_F(GuidanceTest, TheArrowsGoOnBehindAGoalThatOneDrivesThrough)
{
    Object& next = CreateObject("Next");
    next.SetPosition({198, 0, 60});
    car.SetPlace({120, 0, 198}, LookRotation(Right));
    goal.SetPosition({160, 0, 198});
    for (const bool drivesOn : {false, true})
    {
        DynamicArrowManager::Lead(car, goal, false, drivesOn ? &next : nullptr);
        while (car.Position().x < 130) DriveTo({135, 0, 198}); // up to the next point of the way
        for (const auto& line : {Arrows(), guide.MinimapLine()->points})
            EXPECT_EQ(line.back().z < 185, drivesOn) << "around the corner";
        EXPECT_LT(glm::distance(guide.EndOfWay(), goal.Position()), 1) << "where the map marks it";
        car.SetPlace({120, 0, 198}, LookRotation(Right));
    }
}

TEST_F(GuidanceTest, AStopDropsTheSearchAndAGoalThatMovesIsFoundWhereItIsNow)
{
    Start({2, 0, 40}, Forward, {198, 0, 60});
    guide.FindNavigationPath();
    guide.StopTracking(); // before the answer
    Frames(5);
    EXPECT_TRUE(Arrows().empty());
    EXPECT_FALSE(guide.IsGuiding());

    guide.FindNavigationPath();
    goal.SetPosition({100, 0, 198});
    guide.SetEndPoint(&goal);
    Frames(2);
    ASSERT_FALSE(guide.MinimapLine()->points.empty());
    EXPECT_LT(glm::distance(guide.MinimapLine()->points.back(), goal.Position()), 0.1f);
}

TEST_F(GuidanceTest, ALevelThatEndsAfterItsGuideMakesNoNewOne)
{
    auto& level = CreateObject("Level").Add<LevelNavigation>();
    Destroy(&guide.Owner());
    Frames(2);
    EXPECT_FALSE(DynamicArrowManager::instance);
    Destroy(&level.Owner());
    Frames(2);
    EXPECT_FALSE(DynamicArrowManager::instance);
}

#include "guidance/dynamic_arrow_manager.h"
#include "support/bare_city.h"
#include "vehicle/driving/vehicle_control.h"

// A car that is driven as a newcomer does: after the arrows, and by nothing else.
using FollowArrowsTest = BareCityTest;

TEST_F(FollowArrowsTest, ArrivesInOneGo)
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    Object& car = *FindObject("/Player");
    auto& control = *car.Get<VehicleControl>();
    Object& goal = CreateObject("Goal");
    DynamicArrowManager& guide = DynamicArrowManager::Instance();
    guide.Init(false);
    int searches = 0;
    DynamicArrowController::PathFound.Add(&goal, [&] { ++searches; });
    auto& arrows = *guide.Owner().Find("Arrows(Clone)")->Get<LineRenderer>();

    const struct
    {
        Vector3 from, way, to, wayThere;
    } drives[] = {{{-140, 0, -142}, Right, {232, 0, 340}, Forward},
                  // Round a block, and through the same junction again.
                  {{-237, 0, -134}, -Right, {-312, 0, -149}, Right}};
    for (const auto& [from, way, to, wayThere] : drives)
    {
        const city::LanePlace start = roads.NearestLane(from, way), end = roads.NearestLane(to, wayThere);
        car.SetPlace(roads.PositionOf(start) + Up * 0.1f, LookRotation(roads.WayOf(start)));
        car.Get<RigidBody>()->SetVelocity({});
        goal.SetPosition(roads.PositionOf(end));
        guide.StopTracking();
        guide.SetStartPoint(&car);
        guide.SetEndPoint(&goal);
        searches = 0;
        guide.FindNavigationPath();
        Frames(1);
        float seconds = 0;
        for (; glm::distance(car.Position(), goal.Position()) > 9 && seconds < 200; seconds += FrameTime)
        {
            ASSERT_GT(arrows.points.size(), 1u) << "at " << car.Position().x << "," << car.Position().z;
            const auto ahead = std::ranges::find_if(
                arrows.points, [&](Vector3 point) { return glm::distance(point, car.Position()) > 8; });
            const Vector3 next = (ahead == arrows.points.end() ? arrows.points.back() : *ahead) - car.Position();
            const float turn = DeltaAngle(car.Angles().y, glm::degrees(std::atan2(next.x, next.z)));
            control.CarSteer(Clamp(turn / 14, -1.0f, 1.0f));
            const float wanted = std::abs(turn) > 8 ? 18.0f : 40.0f;
            control.CarAccelForward(control.speed < wanted ? 0.7f : 0);
            control.CarAccelBack(control.speed > wanted + 12 ? -1.0f : 0.0f);
            Frames(1);
        }
        EXPECT_LT(seconds, 200) << "at " << car.Position().x << "," << car.Position().z;
        EXPECT_EQ(searches, 2) << "one for the road and one for the map: he never left the way";
    }
}

TEST_F(FollowArrowsTest, TurnIntoTheCarParkWhereTheGoalLies)
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    Object &car = *FindObject("/Player"), &goal = CreateObject("Goal");
    Instantiate(*resources::Load<Object>("Roads/ParkingLot"), {172.4f, 0.15f, -92.5f}, Vector3(0, 90, 0));
    car.SetPlace({152, 0.1f, -200}, Vector3(0));
    goal.SetPosition({172.4f, 0.2f, -99.3f});
    DynamicArrowManager::Lead(car, goal, false);
    Frames(3);
    const std::vector<Vector3>& way = DynamicArrowManager::Instance().MinimapLine()->points;
    ASSERT_FALSE(way.empty());
    EXPECT_LT(glm::distance(way.back(), goal.Position()), 8) << "in the aisle beside it";
    const auto kerb = std::ranges::find_if(way, [](Vector3 point) { return point.x > 154; });
    ASSERT_NE(kerb, way.end());
    EXPECT_NEAR(kerb->z, -92.5f, 2.5f) << "its way in";
    EXPECT_LT(roads.NearestLane(kerb[-1]).apart, 3);
}

TEST_F(FollowArrowsTest, LeadRoundTheBlockWhereASignForbidsTheTurn)
{
    Object &car = *FindObject("/Player"), &goal = CreateObject("Goal");
    Object& sign = Instantiate(*resources::Load<Object>("Rules/NoRightTurn"), {-164, 0, -134}, Vector3(0, -90, 0));
    car.SetPlace({-110, 0.1f, -134}, LookRotation(-Right));
    goal.SetPosition({-178, 0.2f, -95});
    const auto turnsThere = [&] {
        DynamicArrowManager::Lead(car, goal, false);
        Frames(3);
        const auto& way = DynamicArrowManager::Instance().MinimapLine()->points;
        const auto corner = std::ranges::find_if(way, [](Vector3 point) { return std::abs(point.z + 134) > 10; });
        return corner != way.end() && corner->x > -190;
    };
    EXPECT_FALSE(turnsThere());
    sign.Find("Known")->SetActive(false);
    EXPECT_TRUE(turnsThere());
}

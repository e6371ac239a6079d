#include "city/road_graph.h"
#include "support/bare_city.h"
#include "vehicle/driving/vehicle_control.h"

class RingRoadTest : public BareCityTest
{
protected:
    // The lane of a car that stays on the street.
    static int Next(const city::RoadGraph& roads, int lane)
    {
        const int street = roads.lanes[lane].street;
        for (const int next : roads.lanes[lane].next)
            if (roads.lanes[next].street == street && roads.lanes[next].turn == city::Turn::Straight) return next;
        return city::None;
    }
};

// Over bridges, up and down and through the tunnel: the way round is smooth enough to stay in the middle of the lane.
TEST_F(RingRoadTest, IsDrivenAllTheWayRoundInItsLane)
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    city::LanePlace at = roads.NearestLane({455, 0, 100}, Forward);
    ASSERT_TRUE(at);
    ASSERT_EQ(roads.streets[roads.lanes[at.lane].street], "Ring Road");
    const int first = at.lane;
    Object& car = *FindObject("/Player");
    auto& control = *car.Get<VehicleControl>();
    car.SetPlace(roads.PositionOf(at) + Up * 0.1f, LookRotation(roads.WayOf(at)));

    float driven = 0, widest = 0, highest = 0, steepest = 1;
    for (int frame = 0; frame < 20000 && (at.lane != first || driven < 1000); ++frame)
    {
        const city::Curve* line = &roads.lanes[at.lane].line;
        float distance = line->NearestTo(car.Position()).distance;
        if (distance > line->Length() - 0.3f)
        {
            driven += line->Length();
            at.lane = Next(roads, at.lane);
            ASSERT_NE(at.lane, city::None) << "the road ends at " << car.Position().x << "," << car.Position().z;
            line = &roads.lanes[at.lane].line;
            distance = line->NearestTo(car.Position()).distance;
        }
        // What lies ahead may belong to the next lane.
        constexpr float Ahead = 9; // metres
        const float rest = distance + Ahead - line->Length();
        const int next = Next(roads, at.lane);
        const Vector3 goal =
            rest > 0 && next != city::None ? roads.lanes[next].line.At(rest) : line->At(distance + Ahead);
        const Vector3 way = goal - car.Position();
        control.CarSteer(Clamp(DeltaAngle(car.Angles().y, glm::degrees(std::atan2(way.x, way.z))) / 14, -1.0f, 1.0f));
        control.CarAccelForward(control.speed < 45 ? 0.8f : 0);
        Frames(1);
        if (frame < 100) continue; // it has been set down
        widest = std::max(widest, line->NearestTo(car.Position()).apart);
        highest = std::max(highest, std::abs(car.Position().y - line->At(distance).y));
        steepest = std::min(steepest, car.Up().y);
        ASSERT_LT(widest, 3) << "off its lane at " << car.Position().x << "," << car.Position().z;
    }
    EXPECT_GT(driven, 2500) << "all the way round";
    EXPECT_LT(widest, 1.2f) << "metres from the middle of its lane";
    EXPECT_LT(highest, 0.35f) << "metres above the road, or in it";
    EXPECT_GT(steepest, 0.97f);
}

// A level that brings the city, so that it can be started alone, comes beside the part that has it already.
TEST_F(RingRoadTest, ACityThatComesToAnotherGoesAndTakesNothingAlong)
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    WriteScene("Level", R"({"name": "Second", "components": [{"type": "City", "map": "City/Town"}]})");
    scenes::Add("Level");
    Frames(3);
    EXPECT_EQ(FindObject("Second"), nullptr);
    EXPECT_EQ(city::RoadGraph::Current(), roads);
    LoadScene("Level"); // alone it stays
    EXPECT_NE(FindObject("Second"), nullptr);
    EXPECT_NE(city::RoadGraph::Current(), nullptr);
}

// What the player sees of those that go first, while the car waits for them.

#include "city/road_graph.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "support/engine_test.h"
#include "support/running_level.h"
#include "vehicle/cameras/auto_transparent.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/driving/my_car_control.h"

struct View
{
    CarViews which;
    float seconds; // from when one sees somebody come until that car is in the middle of the junction
};

class LookoutTest : public EngineTest, public testing::WithParamInterface<View>
{
protected:
    LookoutTest()
    {
        scenes::Load("City");
        Seconds(1);
        for (const char* crowd : {"/Traffic", "/People"}) FindObject(crowd)->Destroy();
        car = FindComponent<MyCarControl>();
        MyCarCamera::Instance()->ChangeCamera(GetParam().which, false);
        Seconds(3); // until what hides the car turns see-through
    }

    // With the nose at the line.
    void StandAt(const city::Lane& lane)
    {
        constexpr float Nose = 2.6f; // metres before the middle of the car
        const float there = lane.stopLine - Nose;
        car->StopVehicle();
        car->Owner().SetPlace(lane.line.At(there), LookRotation(lane.line.WayAt(there)));
        Seconds(2);
    }

    static bool IsBehindHouse(Vector3 place)
    {
        const Vector3 eye = Camera::Main()->Owner().Position();
        return std::ranges::any_of(physics::RaycastAll({eye, Normalized(place - eye)}, glm::distance(eye, place)),
                                   [](const physics::Hit& hit) {
                                       constexpr float House = 6; // metres from its middle to a corner
                                       const Object& what = hit.collider->Owner();
                                       return what.Get<BoxCollider>() &&
                                              glm::length(hit.collider->WorldBounds().extents) > House &&
                                              !hit.collider->Body() && !what.Get<AutoTransparent>();
                                   });
    }

    // Of somebody who comes on that way through a junction.
    float SeenBefore(int way) const
    {
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        const city::Lane& through = roads.lanes[way];
        const Camera& camera = *Camera::Main();
        float seconds = 0;
        for (; seconds < 5; seconds += 0.05f)
        {
            const float at = through.line.Length() / 2 - seconds * through.speedLimit / 3.6f;
            const city::Lane& before = roads.lanes[through.before.front()];
            const Vector3 place = at > 0 ? through.line.At(at) : before.line.At(before.line.Length() + at);
            const Vector3 point = camera.WorldToScreen(place + Up);
            if (point.z < 0 || !camera.PixelView().Contains({point.x, point.y}) || IsBehindHouse(place + Up)) break;
        }
        return seconds;
    }

    MyCarControl* car;
};

TEST_P(LookoutTest, WhoGoesFirstIsSeenInTime)
{
    using enum city::Rule;
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const auto away = [this] { return glm::distance(Camera::Main()->Owner().Position(), car->Owner().Position()); };
    const float usual = away(), width = Camera::Main()->fieldOfView;
    int lines = 0;
    for (const city::Lane& lane : roads.lanes)
    {
        if (lane.isTram || lane.junction != city::None || lane.line.Length() < 20) continue;
        if ((lane.rule != RightFirst && lane.rule != Yield && lane.rule != Stop) || ++lines % 6 != 0) continue;
        StandAt(lane);
        for (const int way : lane.next)
            for (const int other : roads.lanes[way].yieldsTo)
                if (!roads.lanes[other].isTram) // a gate tells of those
                    EXPECT_GE(SeenBefore(other), GetParam().seconds)
                        << car->Owner().Position().x << "," << car->Owner().Position().z;
    }
    EXPECT_GT(lines, 30);
    const auto line = std::ranges::find(roads.lanes, Stop, &city::Lane::rule);
    StandAt(*line);
    const int first = roads.lanes[line->next.front()].yieldsTo.front();
    const Object& bus =
        Instantiate(*resources::Load<Object>("Cars/TrafficBus"), roads.PositionOf({first, 0}), Vector3(0));
    Seconds(1);
    EXPECT_FALSE(bus.Get<AutoTransparent>()) << "only what stands there turns see-through";
    if (GetParam().which == CarViews::DEFAULT)
    {
        const Vector3 eye = Camera::Main()->Owner().Position(), comes = roads.PositionOf({first, 0});
        Vector3 place = Lerp(eye, comes, 0.6f);
        place.y = comes.y;
        const Object& tree = Instantiate(*resources::Load<Object>("Plants/TreeBig"), place, Vector3(0));
        Seconds(1);
        EXPECT_TRUE(tree.GetInChildren<AutoTransparent>()) << "it hides who comes";
    }

    // In fog one would see neither the car nor who comes from up there.
    const float clear = away();
    Daylight::Current()->fogDistance = 20;
    Frames(3);
    EXPECT_LE(away(), usual + (clear - usual) * 0.35f);

    // On the way there the view is as close to the car and as narrow as ever.
    car->Owner().SetPosition(car->Owner().Position() - car->Owner().Forward() * 15.0f);
    Seconds(3);
    EXPECT_NEAR(away(), usual, 1);
    EXPECT_NEAR(Camera::Main()->fieldOfView, width, 0.1f);
}
// The first time. From the seat nothing rises, so there it is left for later.
TEST_P(LookoutTest, WhyTheViewRisesIsSaidOnce)
{
    const std::vector<city::Lane>& lanes = city::RoadGraph::Current()->lanes;
    const city::Lane& line = *std::ranges::find(lanes, city::Rule::Stop, &city::Lane::rule);
    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
    StandAt(line);
    const bool rises = GetParam().which == CarViews::DEFAULT || GetParam().which == CarViews::TOP;
    EXPECT_EQ(hud.told, rises ? "From up here you see who comes. " : "");
    car->Owner().SetPosition(line.line.At(0));
    Seconds(3);
    MyCarCamera::Instance()->ChangeCamera(CarViews::DEFAULT, false);
    StandAt(line);
    EXPECT_EQ(hud.told, "From up here you see who comes. ");
}

// From the seat and the bonnet one sees less, and looks at the map too.
INSTANTIATE_TEST_SUITE_P(From, LookoutTest,
                         testing::Values(View{CarViews::DEFAULT, 2.6f}, View{CarViews::TOP, 1.1f},
                                         View{CarViews::INTERIOR, 0.75f}, View{CarViews::BONET, 0.6f}),
                         [](const auto& test) { return std::string(EnumName(test.param.which)); });

TEST_F(EngineTest, TheRoadBeforeABusIsSeenOverItsRoof)
{
    scenes::Load("TestTrack");
    Seconds(0.2f);
    FindObject("/Player")->Destroy();
    FindComponent<MyCarCamera>()->Owner().Destroy();
    Frames(1);
    Object& bus = Instantiate(*resources::Load<Object>("CarsPrefab/kv_bus_005"), {6, 0, 0}, Quaternion(1, 0, 0, 0));
    Instantiate(*resources::Load<Object>("CAMERA_SET_INGAME"));
    Seconds(2);
    const Vector3 eye = Camera::Main()->Owner().Position();
    const Vector3 line = bus.Position() + Forward * 12.0f; // its nose is 5 metres before its middle
    const auto hit = physics::Raycast({line + Up * 0.1f, eye - line}, glm::distance(eye, line) - 0.5f);
    EXPECT_FALSE(hit) << hit->collider->Owner().Path();
}

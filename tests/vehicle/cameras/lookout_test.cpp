// What the player sees of those that go first, while the car waits for them.

#include "city/road_graph.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "support/engine_test.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/driving/my_car_control.h"

class LookoutTest : public EngineTest
{
protected:
    LookoutTest()
    {
        scenes::Load("City");
        Seconds(1);
        for (const char* crowd : {"/Traffic", "/People"}) FindObject(crowd)->Destroy();
        car = FindComponent<MyCarControl>();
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

    // Seconds from when one sees somebody come on that way through a junction until that car is in the middle of it.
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
            if (point.z < 0 || !camera.PixelView().Contains({point.x, point.y})) break;
        }
        return seconds;
    }

    MyCarControl* car;
};

TEST_F(LookoutTest, WhoGoesFirstIsSeenInTime)
{
    using enum city::Rule;
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    int lines = 0;
    for (const city::Lane& lane : roads.lanes)
    {
        if (lane.isTram || lane.junction != city::None || lane.line.Length() < 20) continue;
        if ((lane.rule != RightFirst && lane.rule != Yield && lane.rule != Stop) || ++lines % 6 != 0) continue;
        StandAt(lane);
        for (const int way : lane.next)
            for (const int other : roads.lanes[way].yieldsTo)
                EXPECT_GE(SeenBefore(other), 1.9f) << car->Owner().Position().x << "," << car->Owner().Position().z;
    }
    EXPECT_GT(lines, 30);

    // On the way there and behind it the view is close to the car.
    const float away = glm::distance(Camera::Main()->Owner().Position(), car->Owner().Position());
    car->Owner().SetPosition(car->Owner().Position() - car->Owner().Forward() * 15.0f);
    Seconds(3);
    EXPECT_LT(glm::distance(Camera::Main()->Owner().Position(), car->Owner().Position()), away / 2);
}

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

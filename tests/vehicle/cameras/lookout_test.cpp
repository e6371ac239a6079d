// What the player sees of those who go first, while he waits for them.

#include "city/road_graph.h"
#include "engine/render/camera.h"
#include "support/engine_test.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/my_car_control.h"

class LookoutTest : public EngineTest
{
protected:
    LookoutTest()
    {
        scenes::Load("City");
        Seconds(2);
        car = FindComponent<MyCarControl>();
    }

    void WaitAt(const city::Lane& lane)
    {
        constexpr float Nose = 2.6f;
        car->StopVehicle();
        const float there = lane.stopLine - Nose;
        car->Owner().SetPlace(lane.line.At(there), LookRotation(lane.line.WayAt(there)));
        Seconds(0.2f);
        car->StartVehicle();
        Seconds(2);
    }

    // Seconds from when one sees somebody come on that way through the junction until he is in the middle of it.
    float Seen(int way) const
    {
        const city::Lane& through = roads().lanes[way];
        const float velocity = through.speedLimit / 3.6f;
        float seconds = 0;
        for (; seconds < 5; seconds += 0.05f)
        {
            const float at = through.line.Length() / 2 - seconds * velocity;
            const city::Lane& before = roads().lanes[through.before.front()];
            const Vector3 place = at > 0 ? through.line.At(at) : before.line.At(before.line.Length() + at);
            const Vector3 point = Camera::Main()->WorldToScreen(place + Up);
            const Rect picture = Camera::Main()->PixelView();
            if (point.z < 0 || !picture.Contains({point.x, point.y})) break;
        }
        return seconds;
    }
    static const city::RoadGraph& roads() { return *city::RoadGraph::Current(); }

    MyCarControl* car;
};

TEST_F(LookoutTest, Try)
{
    int n = 0;
    for (const city::Lane& lane : roads().lanes)
    {
        if (lane.junction != city::None || lane.next.empty() || lane.rule == city::Rule::Lights || lane.isTram || lane.line.Length() < 20) continue;
        std::set<int> others;
        for (int next : lane.next) others.insert(roads().lanes[next].yieldsTo.begin(), roads().lanes[next].yieldsTo.end());
        if (others.empty() || ++n % 6) continue;
        WaitAt(lane);
        fmt::print("{:.0f},{:.0f} rule {}:", car->Owner().Position().x, car->Owner().Position().z, int(lane.rule));
        for (int other : others) fmt::print(" {:.2f}({:.0f})", Seen(other), roads().lanes[other].speedLimit);
        fmt::print("\n");
    }
}

// What the player's car costs in a physics step, with its lamps, sounds, dust and skid marks: the difference to an empty road.
// The limit is 0.1 ms.

#include "comparison.h"
#include "core/open_screens.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "vehicle/driving/vehicle_control.h"

using namespace engine;

namespace
{

constexpr int StepsAtOnce = 100;
constexpr double Most = 100; // microseconds

struct Road
{
    Runtime runtime;
    Ref<VehicleControl> car;

    explicit Road(bool hasCar)
    {
        Object& ground = CreateObject("Ground");
        ground.tag = "street";
        ground.SetPosition({0, -0.5f, 0});
        auto& box = ground.Add<BoxCollider>();
        box.size = {2000, 1, 2000};
        OpenScreens::Add(GameScreen::Level, box); // else the car is on show
        if (hasCar) car = Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002")).Get<VehicleControl>();
    }
    double Drive()
    {
        if (car)
        {
            car->CarAccelForward(0.6f);
            car->CarSteer(1); // round and round, with squealing tyres
        }
        return SecondsFor([&] {
                   for (int i = 0; i < StepsAtOnce; ++i) runtime.Frame(time::PhysicsStep + 0.000001f);
               }) /
               StepsAtOnce;
    }
};

// The quickest of several runs: what the computer does besides doesn't count.
double StepTime(benchmark::State& state, bool hasCar)
{
    Road road(hasCar);
    road.Drive();
    double best = 1;
    for (int i = 0; i < 20; ++i) best = std::min(best, road.Drive());
    if (hasCar && road.car->speed < 1) state.SkipWithError("the car stands still");
    return best;
}

}

static void PlayerCar(benchmark::State& state)
{
    double cost = 0;
    for (auto _ : state)
    {
        cost = StepTime(state, true) - StepTime(state, false);
        state.SetIterationTime(cost);
    }
    Limit(state, "microseconds", cost * 1e6, Most);
}
BENCHMARK(PlayerCar)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(1);

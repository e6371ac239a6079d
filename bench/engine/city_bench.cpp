// Game logic and physics of a whole city, sixty times a second: with all 200 cars, against 50 of them.

#include "city.h"
#include "comparison.h"
#include "engine/core/object.h"
#include "engine/core/runtime.h"

using namespace engine;

static void CityTraffic(benchmark::State& state)
{
    constexpr int Few = 50, Frames = 60;
    Runtime runtime;
    City city = BuildCity();
    auto drive = [&](bool all) { // seconds for a frame
        for (size_t i = Few; i < city.cars.size(); ++i) city.cars[i]->SetActive(all);
        runtime.Frame(0.05f); // what has come is taken up
        return SecondsFor([&] {
                   for (int i = 0; i < Frames; ++i) runtime.Frame(1.0f / 60);
               }) /
               Frames;
    };
    Compare(
        state, 2.2, [&] { return drive(true); }, [&] { return drive(false); });
}
BENCHMARK(CityTraffic)->Unit(benchmark::kMillisecond)->Iterations(15);

// Game logic and physics of a whole city with 200 cars, sixty times a second.

#include "city.h"
#include "comparison.h"
#include "engine/core/runtime.h"

using namespace engine;

static void CityTraffic(benchmark::State& state)
{
    Runtime runtime;
    const City city = BuildCity();
    for (int i = 0; i < 60; ++i) runtime.Frame(1.0f / 60); // what has come is taken up
    std::vector<double> frames;
    for (auto _ : state) frames.push_back(SecondsFor([&] { runtime.Frame(1.0f / 60); }));
    Limit(state, "frame_ms", Median(frames) * 1000, 2);
}
BENCHMARK(CityTraffic)->Unit(benchmark::kMillisecond)->Iterations(600);

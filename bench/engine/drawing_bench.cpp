// What the player's view of a whole city costs before the driver: time, and triangles at the highest quality.

#include "city.h"
#include "comparison.h"
#include "engine/core/runtime.h"
#include "engine/render/renderer.h"
#include "null_gpu.h"

using namespace engine;

namespace
{
using Clock = std::chrono::steady_clock;
Clock::time_point begun;
std::vector<double> times; // seconds of drawing in each frame

// One stands before the renderer in a frame, one behind it.
struct BeforeDrawing final : System
{
    void OnDraw() override { begun = Clock::now(); }
};
struct AfterDrawing final : System
{
    void OnDraw() override { times.push_back(std::chrono::duration<double>(Clock::now() - begun).count()); }
};
ENGINE_SYSTEM(BeforeDrawing, 899)
ENGINE_SYSTEM(AfterDrawing, 901)
}

static void DrawCity(benchmark::State& state)
{
    Runtime runtime;
    City city = BuildCity();
    if (!render::OpenOffscreen(1280, 720)) return state.SkipWithError("no OpenGL here");
    render::SetQuality(8);
    {
        NullGpu gpu;
        for (int i = 0; i < 3; ++i) runtime.Frame(1.0f / 60); // sends the models
        times.clear();
        for (auto _ : state) runtime.Frame(1.0f / 60);
        Limit(state, "draw_ms", Median(times) * 1000, 3);
        state.counters["calls"] = benchmark::Counter(gpu.calls, benchmark::Counter::kAvgIterations);

        for (Camera* camera : {city.mirror, city.map}) camera->Owner().SetActive(false);
        gpu.triangles = 0;
        runtime.Frame(0);
        Limit(state, "triangles", gpu.triangles, 3e6);
    }
    render::Close();
}
BENCHMARK(DrawCity)->Unit(benchmark::kMillisecond)->Iterations(200);

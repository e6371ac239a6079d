// The city of the game: how long it takes to load, what a frame of it costs, and what a driver sees of it.

#include "comparison.h"
#include "engine/core/assets.h"
#include "engine/core/object.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"
#include "null_gpu.h"

using namespace engine;

namespace
{

void LoadTown(Runtime& runtime)
{
    scenes::Load("City");
    do runtime.Frame(0.02f);
    while (!scenes::IsLoaded("City"));
    runtime.Frame(0.02f);
}

}

// From nothing to the first picture, as in every run after the first; against reading the models of its houses, one after the
// other. The limit is 1.5 s where those take 25 ms.
static void TownLoading(benchmark::State& state)
{
    if (!render::OpenOffscreen(1280, 720)) return state.SkipWithError("no OpenGL here");
    {
        NullGpu gpu;
        auto load = [] {
            resources::UnloadAll();
            Runtime runtime;
            return SecondsFor([&] { LoadTown(runtime); });
        };
        auto read = [] {
            resources::UnloadAll();
            return SecondsFor([] {
                for (const std::string& path : resources::List<Model>("Models/Buildings")) resources::Load<Model>(path);
            });
        };
        Compare(state, 60, load, read);
    }
    render::Close();
}
BENCHMARK(TownLoading)->Unit(benchmark::kMillisecond)->Iterations(5);

// Logic and physics with the player's car on the road; against a quiet street. The limit is 2 ms where that takes 0.057 ms.
static void TownFrame(benchmark::State& state)
{
    Runtime runtime;
    auto run = [&](const char* scene) {
        scenes::Load(scene);
        do runtime.Frame(0.02f);
        while (!scenes::IsLoaded(scene));
        for (int i = 0; i < 30; ++i) runtime.Frame(1.0f / 60);
        constexpr int Frames = 120;
        return SecondsFor([&] {
                   for (int i = 0; i < Frames; ++i) runtime.Frame(1.0f / 60);
               }) /
               Frames;
    };
    Compare(
        state, 35, [&] { return run("City"); }, [&] { return run("Street"); });
}
BENCHMARK(TownFrame)->Unit(benchmark::kMillisecond)->Iterations(5);

// What one picture asks of the GPU at the highest quality: the greatest of four ways to look from the middle of the city.
static void LookAround(benchmark::State& state, long NullGpu::*count, const char* unit, double limit)
{
    Runtime runtime;
    LoadTown(runtime);
    if (!render::OpenOffscreen(1280, 720)) return state.SkipWithError("no OpenGL here");
    render::SetQuality(8);
    {
        NullGpu gpu;
        Object& view = *FindObjectWithTag("MainCamera");
        for (auto _ : state)
        {
            long most = 0;
            for (const float angle : {0.0f, 90.0f, 180.0f, 270.0f})
            {
                for (Component* part : view.GetAll<Component>())
                    if (part->Class().name == "CameraBrain") part->SetEnabled(false);
                view.SetPlace({24, 3, -146}, AngleAxis(angle, Up));
                runtime.Frame(0);
                gpu.*count = 0;
                runtime.Frame(0);
                most = std::max(most, gpu.*count);
            }
            Limit(state, unit, static_cast<double>(most), limit);
        }
    }
    render::Close();
}

static void TownView(benchmark::State& state) { LookAround(state, &NullGpu::triangles, "triangles", 3e6); }
BENCHMARK(TownView)->Unit(benchmark::kMillisecond)->Iterations(3);

static void TownDraws(benchmark::State& state) { LookAround(state, &NullGpu::draws, "draws", 500); }
BENCHMARK(TownDraws)->Unit(benchmark::kMillisecond)->Iterations(3);

static void TownCalls(benchmark::State& state) { LookAround(state, &NullGpu::calls, "calls", 3000); }
BENCHMARK(TownCalls)->Unit(benchmark::kMillisecond)->Iterations(3);

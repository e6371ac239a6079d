// How long the game's start waits for its players, worlds and levels.

#include "engine/core/assets.h"
#include "engine/core/runtime.h"
#include "engine/storage/preferences.h"

#include <benchmark/benchmark.h>

static void StartOfAllItems(benchmark::State& state)
{
    engine::preferences::Open(std::filesystem::temp_directory_path() / "bench-preferences");
    for (auto _ : state)
    {
        engine::Runtime runtime;
        engine::Instantiate(*engine::resources::Load<engine::Object>("GameManager"));
        state.PauseTiming();
        engine::resources::UnloadAll(); // every start reads its files
        state.ResumeTiming();
    }
}
BENCHMARK(StartOfAllItems)->Unit(benchmark::kMillisecond);

// What an interface of a thousand texts and pictures costs in a frame in which nothing of it changes.

#include "engine/app/screen.h"
#include "engine/core/runtime.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

#include <benchmark/benchmark.h>

using namespace engine;

// The first argument says whether there is a surface to draw on, the second how many cards there
// are; each card is one picture with one text on it.
static void StillInterface(benchmark::State& state)
{
    Runtime runtime;
    if (state.range(0)) render::OpenOffscreen(1280, 720);
    Object& canvas = CreateObject("Canvas");
    canvas.Add<Canvas>();
    for (int i = 0; i < state.range(1); ++i)
    {
        Object& card = CreateObject("Card", &canvas);
        // Rows of 25, centred for 500 cards: the first lies at (-840, -475), the last at (840,
        // 475).
        card.Add<Box>().position = {i % 25 * 70 - 840, i / 25 * 50 - 475};
        card.Get<Box>()->size = {60, 40};
        card.Add<Image>().radius = 12;
        Object& label = CreateObject("Label", &card);
        label.Add<Box>().size = {60, 40};
        auto& text = label.Add<Text>();
        text.text = "Level " + std::to_string(i);
        text.size = 14;
        text.color = Color{0, 0, 0, 1};
    }
    // New objects are taken up in this frame, outside the measurement.
    runtime.Frame(0.016f);
    for (auto _ : state) runtime.Frame(0.016f);
    render::Close();
}
// The run without cards shows what an empty drawn frame costs by itself.
BENCHMARK(StillInterface)
    ->ArgNames({"drawn", "cards"})
    ->Args({0, 500})
    ->Args({1, 0})
    ->Args({1, 500})
    ->Unit(benchmark::kMillisecond);

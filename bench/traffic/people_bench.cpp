// Two hundred people on the pavements around the player.

#include "comparison.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "traffic/people/smart_pedestrian_controller.h"

#include <thread>

using namespace engine;

// What they add to a frame of the city, from the steps that they take to the turns of their joints; against a frame of a quiet
// street. The limit is 0.7 ms where that takes 0.057 ms.
static void PeopleFrame(benchmark::State& state)
{
    Runtime runtime;
    auto load = [&](const char* scene) {
        scenes::Load(scene);
        do runtime.Frame(0.02f);
        while (!scenes::IsLoaded(scene));
        // In the first seconds of a free drive its maps are drawn, by another thread.
        for (int i = 0; i < 300; ++i) runtime.Frame(1.0f / 60);
        std::this_thread::sleep_for(std::chrono::seconds(2));
        for (int i = 0; i < 30; ++i) runtime.Frame(1.0f / 60);
    };
    auto frame = [&] {
        constexpr int Frames = 240;
        return SecondsFor([&] {
                   for (int i = 0; i < Frames; ++i) runtime.Frame(1.0f / 60);
               }) /
               Frames;
    };
    auto people = [&] {
        load("City");
        const double with = frame();
        Destroy(&FindComponent<SmartPedestrianController>()->Owner());
        runtime.Frame(1.0f / 60);
        return std::max(with - frame(), 1e-9);
    };
    auto street = [&] {
        load("Street");
        return frame();
    };
    Compare(state, 12, people, street);
}
BENCHMARK(PeopleFrame)->Unit(benchmark::kMillisecond)->Iterations(5);

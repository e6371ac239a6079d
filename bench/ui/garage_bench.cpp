// Another car in the garage, from the key that asks for it to its first picture, with all that is drawn of it.

#include "comparison.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/storage/files.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "null_gpu.h"
#include "ui/garage/base_garage.h"

#include <thread>

using namespace engine;

namespace
{
constexpr double GarageFrame = 1.0 / 60;

void LookAtCar(Runtime& runtime)
{
    for (int i = 0; i < 15; ++i)
    {
        runtime.Frame(GarageFrame);
        std::this_thread::sleep_for(std::chrono::duration<double>(GarageFrame));
    }
}

double SecondsToNextCar(Runtime& runtime)
{
    const Ref before = BaseGarage::Instance()->CurrentVisibleCar();
    return SecondsFor([&] {
        for (const bool isDown : {true, false})
        {
            input::SendKey("Right", isDown);
            runtime.Frame(GarageFrame);
        }
        while (BaseGarage::Instance()->CurrentVisibleCar() == before.Get()) runtime.Frame(GarageFrame);
    });
}
}

// The longest change on a walk past all cars, in milliseconds: on the day of the installation, and when all have been seen.
static void CarChange(benchmark::State& state)
{
    if (!render::OpenOffscreen(1280, 720)) return state.SkipWithError("no OpenGL here");
    {
        NullGpu gpu;
        resources::UnloadAll();
        std::filesystem::remove_all(files::DataFolder() / "model_forms");
        Runtime runtime;
        time::SetManual(false); // nobody waits for workers
        scenes::Load("Garage");
        LookAtCar(runtime);
        std::vector<double> longest;
        for (auto _ : state)
        {
            longest.push_back(0);
            for (size_t i = 0; i < CarDynamicData::Ids().size(); ++i)
            {
                longest.back() = std::max(longest.back(), SecondsToNextCar(runtime));
                LookAtCar(runtime);
            }
        }
        Limit(state, "first_ms", longest.front() * 1000, 150);
        Limit(state, "again_ms", longest.back() * 1000, 50);
    }
    render::Close();
}
BENCHMARK(CarChange)->Unit(benchmark::kMillisecond)->Iterations(2);

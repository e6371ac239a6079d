// What it costs to see a big street: 2,000 objects around the camera.

#include "engine/core/random.h"
#include "engine/core/runtime.h"
#include "engine/render/culling_list.h"
#include "engine/render/light.h"
#include "engine/render/mesh_batches.h"
#include "engine/render/renderer.h"
#include "engine/render/visibility.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace
{
// The runtime is declared before the camera, so it is made first and destroyed last, and both
// exist before the constructor's body runs.
struct Street
{
    explicit Street(float hour)
    {
        // A fixed seed gives the same street in each run, so results can be compared.
        random::Seed(1);
        const std::vector<std::string> models = {
            "Buildings/TownHouse", "Buildings/Cafe", "Buildings/Apartments", "Plants/Tree", "Plants/Birch",
            "Props/Bench",         "Props/Hydrant",  "Traffic/Sedan",        "Traffic/Van", "Props/TrafficLight"};
        for (int i = 0; i < 2000; ++i)
        {
            Object& object = CreateObject("Thing");
            object.SetPosition({random::Float(-250, 250), 0, random::Float(-250, 250)});
            object.Add<MeshRenderer>().model = resources::Load<Model>("Models/" + random::Pick(models));
            // Every tenth object, 200 in all, carries a lamp that makes the hour matter: 22 is
            // measured against 12.
            if (i % 10 == 0) object.Add<Light>().onlyAtNight = true;
        }
        Object& ground = CreateObject("Ground");
        ground.Add<MeshRenderer>().model = resources::Load<Model>("Models/Roads");
        ground.Get<MeshRenderer>()->part = "Meadow";
        camera.Owner().SetPosition({0, 2, 0});
        CreateObject("Day").Add<Daylight>().hour = hour;
        // Takes up the new objects before anything is measured.
        runtime.Frame(0.02f);
    }
    Runtime runtime;
    Camera& camera = CreateObject("Camera").Add<Camera>();
};
}

// Finding what is in view, and what can be drawn together.
static void SeeAStreet(benchmark::State& state)
{
    Street street(12);
    MeshBatches batches;
    for (auto _ : state)
    {
        Visibility::Update();
        const CameraView view(street.camera);
        // The batches are kept between rounds; without this they would grow with each one.
        batches.Clear();
        // The first function turns nothing away, so whatever the frustum holds goes into the
        // batches.
        CullingList::Find(
            view.Frustum(), [](const Bounds&, float) { return true; },
            [&](const CullingBox& box, const CullingEntry& entry) { batches.Add(box, entry, 0); });
    }
}
BENCHMARK(SeeAStreet)->Unit(benchmark::kMillisecond);

// A whole frame at 1280 x 720: the quality, then the hour.
static void DrawAStreet(benchmark::State& state)
{
    Street street(static_cast<float>(state.range(1)));
    render::OpenOffscreen(1280, 720);
    render::SetQuality(static_cast<int>(state.range(0)));
    for (int i = 0; i < 2; ++i) street.runtime.Frame(0.02f); // sends the models
    // Waits until the GPU is done, so that sending the models doesn't count towards the first
    // measured frame. In the loop the same call brings the GPU's work into the time.
    glFinish();
    for (auto _ : state)
    {
        street.runtime.Frame(0.02f);
        glFinish();
    }
    render::Close();
}
// Three qualities at two hours make six runs. Real time decides how long each runs, since waiting
// for the GPU may use little of the processor; the CPU time covers all threads of the process.
BENCHMARK(DrawAStreet)
    ->ArgsProduct({{6, 7, 8}, {12, 22}})
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// A lesson as it comes and as it is driven, with all that is drawn of it.

#include "comparison.h"
#include "core/boot/loading_multiple_scenes.h"
#include "core/boot/loading_visualiser.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/ui/interface.h"
#include "null_gpu.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

#include <thread>

using namespace engine;

namespace
{
constexpr double FrameTime = 1.0 / 60;

// As long as a frame takes on a screen. Its own share of it, in seconds.
double PlayFrame(Runtime& runtime)
{
    const double taken = SecondsFor([&] { runtime.Frame(FrameTime); });
    if (taken < FrameTime) std::this_thread::sleep_for(std::chrono::duration<double>(FrameTime - taken));
    return taken;
}

bool IsDriving()
{
    const auto level = LevelController::Instance();
    return level && level->currentGameState == AllGameStates::INGAME && level->myCar && level->myCar->speed > 1;
}

// From the menu to the lesson's introduction; the seconds of each frame after the menu.
std::vector<double> BringLesson(Runtime& runtime)
{
    time::SetManual(false); // nobody waits for workers
    scenes::Load("Main_Menu_Day");
    for (int i = 0; i < 10; ++i) PlayFrame(runtime);
    LoadingMultipleScenes::LoadScenes({"Roadsign_City_Common", "Level_7"});
    std::vector<double> frames;
    for (int i = 0; i < 5; ++i) frames.push_back(PlayFrame(runtime));
    while (FindComponent<LoadingVisualiser>()) frames.push_back(PlayFrame(runtime));
    return frames;
}

// False where it isn't so within 20 seconds.
template <class Condition>
bool PlayUntil(Runtime& runtime, Condition isSo)
{
    for (int i = 0; i < 1200 && !isSo(); ++i) PlayFrame(runtime);
    return isSo();
}

// Past the introduction and on the way; false where the lesson doesn't begin.
bool SetOff(Runtime& runtime)
{
    const auto canPress = [](const char* element) { return FindObject(element) && ui::ObstacleTo(element).empty(); };
    constexpr const char *Start = "/Intro/Panel/Start", *Gas = "/HUD/Controls/LeftHand/Accelerator";
    if (!PlayUntil(runtime, [&] { return canPress(Start); }) || !ui::Press(Start)) return false;
    if (!PlayUntil(runtime, [&] { return canPress(Gas); })) return false;
    for (const char* key : {"G", "X"}) // belt, engine
        for (const bool isDown : {true, false})
        {
            input::SendKey(key, isDown);
            for (int i = 0; i < 2; ++i) PlayFrame(runtime);
        }
    input::SendKey("Up", true);
    return PlayUntil(runtime, IsDriving);
}
}

// The longest frames while a level comes, and while its city makes room for the menu, in milliseconds.
static void LessonArrival(benchmark::State& state)
{
    if (!render::OpenOffscreen(1280, 720)) return state.SkipWithError("no OpenGL here");
    {
        NullGpu gpu;
        std::vector<double> coming, leaving;
        for (auto _ : state)
        {
            resources::UnloadAll();
            Runtime runtime;
            const std::vector<double> frames = BringLesson(runtime);
            coming.push_back(std::ranges::max(frames));
            if (!SetOff(runtime)) return state.SkipWithError("the lesson doesn't begin");
            scenes::Load("Main_Menu_Day");
            double longest = 0;
            for (int i = 0; i < 10; ++i) longest = std::max(longest, PlayFrame(runtime));
            leaving.push_back(longest);
        }
        Limit(state, "longest_ms", Median(coming) * 1000, 40);
        Limit(state, "leaving_ms", Median(leaving) * 1000, 33);
    }
    render::Close();
}
BENCHMARK(LessonArrival)->Unit(benchmark::kMillisecond)->Iterations(3);

// One that is driven, in milliseconds.
static void LessonFrame(benchmark::State& state)
{
    if (!render::OpenOffscreen(1280, 720)) return state.SkipWithError("no OpenGL here");
    {
        NullGpu gpu;
        Runtime runtime;
        BringLesson(runtime);
        if (!SetOff(runtime)) return state.SkipWithError("the lesson doesn't begin");
        std::vector<double> frames;
        for (auto _ : state) frames.push_back(SecondsFor([&] { runtime.Frame(FrameTime); }));
        Limit(state, "frame_ms", Median(frames) * 1000, 4);
    }
    render::Close();
}
BENCHMARK(LessonFrame)->Unit(benchmark::kMillisecond)->Iterations(600);

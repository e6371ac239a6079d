// Loading a large scene, against reading and parsing its file alone.

#include "comparison.h"
#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <unistd.h>

using namespace engine;

namespace
{

constexpr int Objects = 5000;

// As authors write one: streets with what stands along them.
struct LargeScene
{
    // Remembered before the constructor changes the folder, so that the destructor can put it
    // back. The order of these members matters, as file is made from folder.
    const std::filesystem::path own = resources::AssetFolder();
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("bench-scene-" + std::to_string(getpid()));
    const std::filesystem::path file = folder / "scenes/Large.scene.json";

    LargeScene()
    {
        std::filesystem::create_directories(file.parent_path());
        Json streets = Json::array();
        // A street and its nine posts are ten objects, so 500 streets make 5,000.
        for (int i = 0; i < Objects / 10; ++i)
        {
            Json props = Json::array();
            for (int j = 0; j < 9; ++j)
                props.push_back({{"name", "Post " + std::to_string(j)},
                                 {"position", {j * 1.5, 0.15, 4.25}},
                                 {"rotation", {0, j * 40, 0}},
                                 {"components",
                                  {{{"type", "BoxCollider"}, {"size", {0.2, 1.5, 0.2}}, {"center", {0, 0.75, 0}}},
                                   {{"type", "Light"}, {"range", 12}, {"color", "#ffd9a0"}, {"onlyAtNight", true}}}}});
            streets.push_back({{"name", "Street " + std::to_string(i)},
                               {"tag", "Street"},
                               {"position", {i % 20 * 20, 0, i / 20 * 20}},
                               {"components", {{{"type", "BoxCollider"}, {"size", {20, 1, 20}}}}},
                               {"children", props}});
        }
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete before anything reads it.
        std::ofstream(file) << Json{{"objects", streets}}.dump(1);
        resources::SetAssetFolder(folder);
    }
    ~LargeScene()
    {
        resources::SetAssetFolder(own);
        std::filesystem::remove_all(folder);
    }
};

}

static void SceneLoading(benchmark::State& state)
{
    // Declared before the runtime, so the files outlive it.
    LargeScene scene;
    Runtime runtime;
    auto load = [&] {
        scenes::Add("Large");
        // Only this frame is timed, and the scene has to arrive within it. Unloading and the frame
        // after it stay outside the time, so that each round starts without the scene.
        const double seconds = SecondsFor([&] { runtime.Frame(0); });
        if (!scenes::IsLoaded("Large")) state.SkipWithError("the scene has not come");
        scenes::Unload("Large");
        runtime.Frame(0);
        return seconds;
    };
    auto parse = [&] {
        return SecondsFor([&] {
            std::ifstream stream(scene.file);
            // Keeps the compiler from dropping a result that nobody uses.
            benchmark::DoNotOptimize(Json::parse(stream));
        });
    };
    // Loading may take up to four times as long as parsing.
    Compare(state, 4, load, parse);
}
BENCHMARK(SceneLoading)->Unit(benchmark::kMillisecond)->Iterations(15);

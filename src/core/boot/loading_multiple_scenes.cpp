#include "core/boot/loading_multiple_scenes.h"

#include "core/state/progress.h"
#include "engine/core/assets.h"
#include "engine/core/scene.h"
#include "engine/core/scene_requests.h"

namespace LoadingMultipleScenes
{

namespace
{
std::vector<std::string> pending;
}

void LoadScenes(std::vector<std::string> sceneNames)
{
    if (!scenes::IsReadAhead()) resources::UnloadUnused(); // else it counts on what is there
    pending = std::move(sceneNames);
    scenes::Load(drive::IsRace() ? "RaceIntro" : "LoadingParts");
}

std::vector<std::string> TakePending() { return std::exchange(pending, {}); }
bool IsPending() { return !pending.empty(); }

}

#include "services/performance_tuner_manager.h"

#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "platform/telemetry.h"

using platform::Telemetry;

SCENE_OPERATIONS(PerformanceTunerManager, RecordLoadingTime)

// From 1; 0 is no scene.
static int NumberOf(const std::string& scene)
{
    const auto names = scenes::Names();
    return static_cast<int>(std::ranges::find(names, scene) - names.begin()) + 1;
}

void PerformanceTunerManager::OnStart()
{
    const std::string problem = Telemetry().Start();
    log::Debug("telemetry: {}", problem.empty() ? "measures" : problem);
    Telemetry().uploaded.Add(
        this, [](const std::string& report) { log::Debug("Telemetry uploaded with request name: {}", report); });
    scenes::Loaded().Add(this, &PerformanceTunerManager::Annotate);
    Annotate(*scenes::Active());
}

// What lies over a scene belongs to it.
void PerformanceTunerManager::Annotate(Scene& loaded)
{
    if (&loaded == scenes::Active()) Telemetry().SetScene(NumberOf(loaded.name));
}

Routine PerformanceTunerManager::RecordLoadingTime(std::string name)
{
    Telemetry().SetScene(NumberOf(name));
    Telemetry().BeginLoading(name);
    const auto load = scenes::Load(name);
    co_await Until([load] { return load->done || load->failed; });
    Telemetry().EndLoading();
}

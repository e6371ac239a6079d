#include "services/performance_tuner_manager.h"

#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "platform/telemetry.h"

using platform::Telemetry;

SCENE_OPERATIONS(PerformanceTunerManager, RecordLoadingTime)

void PerformanceTunerManager::OnStart()
{
    const std::string problem = Telemetry().Start();
    log::Debug("telemetry: {}", problem.empty() ? "measures" : problem);
    Telemetry().uploaded.Add(
        this, [](const std::string& report) { log::Debug("Telemetry uploaded with request name: {}", report); });
}

Routine PerformanceTunerManager::RecordLoadingTime(std::string name)
{
    const auto names = scenes::Names();
    Telemetry().SetScene(static_cast<int>(std::ranges::find(names, name) - names.begin()) + 1); // 0 is no scene
    Telemetry().BeginLoading(name);
    const auto load = scenes::Load(name);
    co_await Until([load] { return load->done || load->failed; });
    Telemetry().EndLoading();
}

#include "platform/desktop/frame_telemetry.h"

#include "engine/core/time.h"
#include "platform/later.h"

namespace platform
{

std::string FrameTelemetry::Start()
{
    if (!std::exchange(measures, true)) Detach(Measure());
    return {};
}

Routine FrameTelemetry::Measure()
{
    for (double reported = time::RealNow();;)
    {
        co_await NextFrame();
        frames.push_back(time::RealDelta());
        if (time::RealNow() < reported + Period) continue;
        reported = time::RealNow();
        Report();
    }
}

void FrameTelemetry::Report()
{
    if (frames.empty()) return;
    std::ranges::sort(frames);
    auto milliseconds = [this](float share) {
        return std::lround(frames[static_cast<size_t>(share * (frames.size() - 1))] * 1000);
    };
    journal.Add({{"scene", scene},
                 {"frames", frames.size()},
                 {"median", milliseconds(0.5f)},
                 {"slowest percent", milliseconds(0.99f)},
                 {"slowest", milliseconds(1)}});
    frames.clear();
    Later([this] { uploaded("frames"); });
}

void FrameTelemetry::SetScene(int to)
{
    if (to == scene) return;
    Report(); // what was measured so far belongs to the old one
    scene = to;
}

void FrameTelemetry::BeginLoading(std::string_view what)
{
    loading = what;
    loadingSince = std::chrono::steady_clock::now();
}

void FrameTelemetry::EndLoading()
{
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - loadingSince;
    journal.Add({{"loaded", loading}, {"seconds", time.count()}});
}

}

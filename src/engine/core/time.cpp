#include "engine/core/time.h"

#include "engine/core/runtime_access.h"

namespace engine
{

double time::Now() { return RuntimeAccess::Clock().now; }
float time::Delta() { return RuntimeAccess::Clock().delta; }
float time::SinceSceneLoad()
{
    auto& clock = RuntimeAccess::Clock();
    return static_cast<float>(clock.now - clock.sceneLoaded);
}
double time::RealNow() { return RuntimeAccess::Clock().realNow; }
float time::RealDelta() { return RuntimeAccess::Clock().realDelta; }
uint64_t time::FrameCount() { return RuntimeAccess::Clock().frame; }

float time::Scale()
{
    auto& holds = RuntimeAccess::Clock().holds;
    std::erase_if(holds, [](const auto& hold) { return !hold.holder; });
    const auto slowest = std::ranges::min_element(holds, {}, [](const auto& hold) { return hold.scale; });
    return slowest == holds.end() ? 1 : slowest->scale;
}

void time::Hold(Tracked& holder, float scale)
{
    Release(holder);
    RuntimeAccess::Clock().holds.push_back({holder, std::max(0.0f, scale)});
}

void time::Release(const Tracked& holder)
{
    std::erase_if(RuntimeAccess::Clock().holds, [&](const auto& hold) { return hold.holder == &holder; });
}

void time::EndSlowMotion()
{
    if (Scale() > 0) std::erase_if(RuntimeAccess::Clock().holds, [](const auto& hold) { return hold.scale < 1; });
}

float time::FixedStep()
{
    float scale = Scale();
    return scale > 0 && scale < 1 ? PhysicsStep * scale : PhysicsStep;
}
float time::SinceStep() { return Clamp01(RuntimeAccess::Clock().untilStep / FixedStep()); }

bool time::IsManual() { return RuntimeAccess::Clock().manual; }
void time::SetManual(bool manual) { RuntimeAccess::Clock().manual = manual; }

// A set date goes on with the game's real time, so that a manual clock moves it too.
std::chrono::system_clock::time_point time::Date()
{
    if (!Runtime::Exists() || !RuntimeAccess::Clock().date) return std::chrono::system_clock::now();
    auto& clock = RuntimeAccess::Clock();
    return *clock.date + std::chrono::duration_cast<std::chrono::system_clock::duration>(
                             std::chrono::duration<double>(clock.realNow - clock.dateSetAt));
}

void time::SetDate(std::chrono::system_clock::time_point date)
{
    RuntimeAccess::Clock().date = date;
    RuntimeAccess::Clock().dateSetAt = RealNow();
}

}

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
float time::Scale() { return RuntimeAccess::Clock().scale; }
void time::SetScale(float scale) { RuntimeAccess::Clock().scale = std::max(0.0f, scale); }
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

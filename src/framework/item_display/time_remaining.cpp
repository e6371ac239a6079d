#include "framework/item_display/time_remaining.h"

#include "framework/items/level.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(TimeRemaining, CounterMode, Limit, LimitFromLevelTimeTarget)

void TimeRemaining::OnStart()
{
    const Level* level = LevelManager::Level();
    if (LimitFromLevelTimeTarget && level) Limit = static_cast<int>(level->TimeTarget);
    ShowValueAnimated::OnStart();
}

int TimeRemaining::GetLatestValue()
{
    const LevelManager* levels = LevelManager::Instance();
    const int seconds = levels ? static_cast<int>(levels->SecondsRunning) : 0;
    return CounterMode == CounterModeType::Down ? std::max(Limit - seconds, 0) : std::min(seconds, Limit);
}

}

#include "older/levels/daily_reward.h"

#include "core/services/date_master.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "play/results/ways_on.h"

SCENE_FIELDS(DailyReward, window)
SCENE_NEEDS(DailyReward, window)
SCENE_OPERATIONS(DailyReward, Later, OpenGifts)

void DailyReward::OnStart()
{
    const auto date = DateMaster::Instance();
    const int today = date ? date->returnDays() : 1;
    if (today <= currentDay) return Later();
    currentDay = today;
    window->SetActive(true);
}

void DailyReward::Later() { scenes::Unload(Owner().Scene()->name); }

void DailyReward::OpenGifts()
{
    Later();
    results::OpenFreeGifts("level_select");
}

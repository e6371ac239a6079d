#include "engine/render/day_change.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/light.h"

namespace engine
{

SCENE_FIELDS(DayChange, hour, cloudiness, fogDistance, fogColor, seconds, playOnEnable, done)
SCENE_OPERATIONS(DayChange, Play, GoTo)

void DayChange::OnEnable()
{
    if (playOnEnable) Play();
}

void DayChange::Play()
{
    Daylight* day = Daylight::Current();
    if (!day) return;
    if (fogDistance) day->fog = true;
    begin = {day->hour, day->cloudiness, day->fogDistance, day->fogColor};
    passed = 0;
}

void DayChange::GoTo(float newHour)
{
    hour = newHour;
    Play();
}

void DayChange::OnFrame()
{
    Daylight* day = Daylight::Current();
    if (passed < 0 || !day) return;
    passed += time::Delta();
    const float share = seconds > 0 ? Clamp01(passed / seconds) : 1;
    const float eased = share * share * (3 - 2 * share);
    if (hour) day->hour = Repeat(begin.hour + Repeat(*hour - begin.hour, 24) * eased, 24);
    if (cloudiness) day->cloudiness = Lerp(begin.cloudiness, *cloudiness, eased);
    if (fogDistance) day->fogDistance = begin.fogDistance * std::pow(*fogDistance / begin.fogDistance, eased);
    if (fogColor) day->fogColor = Lerp(begin.fogColor, *fogColor, eased);
    if (share < 1) return;
    passed = -1;
    done();
}

}

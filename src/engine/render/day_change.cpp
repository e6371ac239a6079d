/*
 * Moves the Daylight's values from where they stand to a goal, eased over some seconds. Play and
 * GoBack take a snapshot as the start and hand it to Begin, which sets the clock to 0. OnFrame
 * works while that clock isn't below 0, and touches only the fields that are set.
 */
#include "engine/render/day_change.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/light.h"

namespace engine
{

SCENE_FIELDS(DayChange, hour, cloudiness, fogDistance, fogColor, seconds, playOnEnable, done)
SCENE_OPERATIONS(DayChange, Play, GoTo, GoBack)

void DayChange::OnEnable()
{
    if (playOnEnable) Play();
}

void DayChange::Play()
{
    Daylight* day = Daylight::Current();
    if (!day) return;
    if (fogDistance) day->fog = true;
    const Weather now{day->hour, day->cloudiness, day->fogDistance, day->fogColor};
    if (!before) before = now;
    // The zeros stand for unset fields, which OnFrame leaves alone.
    Begin(now, {hour.value_or(0), cloudiness.value_or(0), fogDistance.value_or(0), fogColor.value_or(Color())});
}

void DayChange::GoBack()
{
    if (const Daylight* day = Daylight::Current(); day && before)
        Begin({day->hour, day->cloudiness, day->fogDistance, day->fogColor}, *before);
}

void DayChange::Begin(const Weather& now, const Weather& wanted)
{
    begin = now;
    goal = wanted;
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
    // From 22 to 4 the way is Repeat(-18, 24) = 6 hours, so half way it is 1.
    if (hour) day->hour = Repeat(begin.hour + Repeat(goal.hour - begin.hour, 24) * eased, 24);
    if (cloudiness) day->cloudiness = Lerp(begin.cloudiness, goal.cloudiness, eased);
    // Goes by equal ratios: from 100 to 400 it passes 200 half way.
    if (fogDistance) day->fogDistance = begin.fogDistance * std::pow(goal.fogDistance / begin.fogDistance, eased);
    if (fogColor) day->fogColor = Lerp(begin.fogColor, goal.fogColor, eased);
    if (share < 1) return;
    // At rest before the event, so that a listener may call Play again.
    passed = -1;
    done();
}

}

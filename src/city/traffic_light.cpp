/*
 * Steps a light through its phases and shows each on the lamps. Turn sets both; PlayOn calls it by
 * the clock, Play at once. With a junction set, neither Play nor OnEnable starts a routine, and
 * Play has to make each change.
 */
#include "city/traffic_light.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"

using namespace engine;

namespace city
{

const LightPhase& TSTrafficLight::Now() const
{
    static const LightPhase dark;
    return current >= 0 && current < std::ssize(phases) ? phases[current] : dark;
}

void TSTrafficLight::Play(int phase)
{
    if (phase == current) return;
    Turn(phase);
    if (junction != None) return;
    // The routine that still waits would otherwise go on turning the light as well.
    StopRoutines();
    StartRoutine(PlayOn(time::Now()));
}

void TSTrafficLight::OnEnable()
{
    Turn(current);
    if (junction == None) StartRoutine(PlayOn(time::Now() - begins));
}

// By the clock, so that the lights of a junction stay together.
Routine TSTrafficLight::PlayOn(double since)
{
    while (Now().seconds > 0)
    {
        // Adds to the planned end, so that late frames don't pile up. With begins at 19, the first
        // 20 seconds of red have 1 left.
        since += Now().seconds;
        if (const double rest = since - time::Now(); rest > 0) co_await Seconds(static_cast<float>(rest));
        Turn((current + 1) % static_cast<int>(phases.size()));
    }
}

void TSTrafficLight::Turn(int phase)
{
    current = phase;
    const auto [type, seconds, withYellow] = Now();
    const bool isYellow = type == LightType::Yellow;
    if (red) red->SetActive(type == LightType::Red || (isYellow && !yellow));
    if (yellow) yellow->SetActive(isYellow || withYellow);
    if (green) green->SetActive(type == LightType::Green);
}

}

SCENE_FIELDS(city::LightPhase, type, seconds, withYellow)
SCENE_FIELDS(city::TSTrafficLight, phases, begins, red, yellow, green)
SCENE_OPERATIONS(city::TSTrafficLight, Play)

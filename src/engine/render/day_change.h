// Leads the scene's Daylight to another hour and another weather, little by little. What is left out stays.
//
//     { "type": "DayChange", "hour": 20.5, "cloudiness": 0.9, "seconds": 60 }
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/math.h"

#include <optional>

namespace engine
{

class DayChange : public Component
{
    COMPONENT(DayChange)

public:
    std::optional<float> hour;                    // always forward, past midnight where that is the way
    std::optional<float> cloudiness, fogDistance; // fog also comes where there was none
    std::optional<Color> fogColor;
    float seconds = 10; // of game time
    bool playOnEnable = true;
    Event<> done;

    void Play();
    // For scene data: go to this hour.
    void GoTo(float newHour);
    void GoBack(); // to what was there before the first Play

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    struct Weather
    {
        float hour, cloudiness, fogDistance;
        Color fogColor;
    };
    void Begin(const Weather& now, const Weather& wanted);

    float passed = -1; // seconds; below 0: at rest
    std::optional<Weather> before;
    Weather begin, goal;
};

}

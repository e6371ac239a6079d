// How long a free drive lasts before a screen asks whether it shall go on. Never while a passenger waits for an answer, rides
// along or pays.
#pragma once

#include "engine/core/event.h"
#include "framework/game/newest.h"

#include <string>

class FreeDriveGameplayIntervalManager : public Newest<FreeDriveGameplayIntervalManager>
{
    COMPONENT(FreeDriveGameplayIntervalManager)

public:
    float countDownTimer = 1800; // seconds that are driven
    Event<> timeUp;

    void StartTimer() { driven = 0; } // anew

    // A clock text: seconds in one of the layouts of free_drive_gameplay_interval_manager.cpp, such as "0:00.00". "error" for
    // any other.
    static std::string FloatToTime(float toConvert, std::string_view format);

private:
    void OnFrame() override;

    float driven = 0;
};

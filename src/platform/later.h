// Services answer in a later frame: whoever asks has then finished what it was doing.
#pragma once

#include "engine/core/routine.h"

#include <functional>

namespace platform
{

// In real time, on the main thread. Ends with the running game.
inline engine::RoutineHandle Later(std::function<void()> answer, float seconds = 0)
{
    auto wait = [](std::function<void()> answer, float seconds) -> engine::Routine
    {
        co_await engine::RealSeconds(seconds);
        if (answer) answer();
    };
    return engine::Detach(wait(std::move(answer), seconds));
}

}

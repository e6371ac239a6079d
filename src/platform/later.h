// Services answer in a later frame: the caller has then finished what it was doing.
#pragma once

#include "engine/core/routine.h"

#include <functional>

namespace platform
{

// In real time, on the main thread; never, if the game ends before. An empty answer is left out.
inline void Later(std::function<void()> answer, float seconds = 0)
{
    auto wait = [](std::function<void()> answer, float seconds) -> Routine {
        co_await RealSeconds(seconds);
        answer();
    };
    if (answer) Detach(wait(std::move(answer), seconds));
}

// The same for an answer with a value.
template <class Answer, class Value>
void AnswerLater(const std::function<Answer>& done, Value value)
{
    if (done) Later([done, value] { done(value); });
}

}

// A wait that goes on while the game is closed.
//
//     KeptWait wait{"Scratch_istimer_active", "scratch_startTime"};
//     wait.Begin();
//     if (wait.Left(20min) <= 0s) ...
#pragma once

#include "economy/gifts/reward_system.h"

class KeptWait
{
public:
    KeptWait(const std::string& isRunning, const std::string& start) : isRunning{isRunning, false}, start{start, ""} {}

    bool IsRunning() const { return isRunning; }
    void Begin();
    void End() { isRunning = false; }
    // Of so long a wait; 0 and below: it is over, or none has begun.
    RewardSystem::Wait Left(RewardSystem::Wait whole);

private:
    Stored<bool> isRunning;
    Stored<std::string> start;
};

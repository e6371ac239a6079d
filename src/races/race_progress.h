// How far the two of a race have come, measured while both drive. The opponent's driver gets it, and waits for the player.
// Every car that the MultiplayerAISpawner brings has one.
#pragma once

#include "framework/game/newest.h"
#include "races/opponent_driver.h"

struct WayToFinish
{
    float all = 0, left = 0; // metres, from the start and from here

    float Share() const { return all > 0 ? 1 - left / all : 0; } // of the way, that is done
    void Measure(const Object& car, const std::vector<const Object*>& goals);
};

class RaceProgress : public Newest<RaceProgress>
{
    COMPONENT(RaceProgress)

public:
    WayToFinish player, opponent;

    bool IsRunning() const;

private:
    void OnFrame() override;

    float wait = 0; // seconds
};

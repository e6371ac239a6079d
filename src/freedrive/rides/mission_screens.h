// What a ride asks of its screens. ui/ derives the MissionUIManager from it; without one no questions are asked.
#pragma once

#include "framework/game/newest.h"
#include "freedrive/rides/free_drive_reward.h"

#include <functional>

class MissionScreens : public Newest<MissionScreens>
{
public:
    // A passenger asks for a ride. While it is open, the screen has the way to the goal looked for
    // (FreeDriveGameManager::StartNavigation), since the fare depends on it. It answers once: true, the passenger may get in.
    virtual void ShowIntro(const ParkingSpotEnterData& ride, const GameRewardData& reward,
                           std::function<void(bool)> introAction) = 0;
    // The passenger has got out, and has paid. The screen raises GameEvent::NextGame when it is closed.
    virtual void ShowRewards() = 0;
};

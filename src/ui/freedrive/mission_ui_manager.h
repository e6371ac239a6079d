// The screens of a ride: somebody asks for one, and somebody has arrived. A ride that is lost has a ShowRevivePopup.
#pragma once

#include "freedrive/rides/mission_screens.h"

class MissionIntroScreen;
class MissionRewardsScreen;
class ShowRevivePopup;

class MissionUIManager : public MissionScreens
{
    COMPONENT(MissionUIManager)

public:
    Ref<MissionIntroScreen> missionIntroScreen;
    Ref<MissionRewardsScreen> missionRewardsScreen;
    Ref<ShowRevivePopup> missionDamageScreen; // finds its moment by itself

private:
    void ShowIntro(const ParkingSpotEnterData& ride, const GameRewardData& reward,
                   std::function<void(bool)> introAction) override;
    void ShowRewards() override;
};

#include "ui/freedrive/mission_ui_manager.h"

#include "engine/core/field_types.h"
#include "play/hud/revive_popup.h"
#include "ui/freedrive/mission_intro_screen.h"
#include "ui/freedrive/mission_rewards_screen.h"

SCENE_FIELDS(MissionUIManager, missionIntroScreen, missionRewardsScreen, missionDamageScreen)
SCENE_NEEDS(MissionUIManager, missionIntroScreen, missionRewardsScreen)

void MissionUIManager::ShowIntro(const ParkingSpotEnterData& ride, const GameRewardData&,
                                 std::function<void(bool)> introAction)
{
    missionIntroScreen->Show(ride, std::move(introAction));
}

void MissionUIManager::ShowRewards() { missionRewardsScreen->Show(); }

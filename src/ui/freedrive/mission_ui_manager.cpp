#include "ui/freedrive/mission_ui_manager.h"

#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/rides/mission_manager.h"
#include "services/firebase_events_manager.h"
#include "ui/freedrive/mission_intro_screen.h"
#include "ui/freedrive/mission_rewards_screen.h"

SCENE_FIELDS(MissionUIManager, missionIntroScreen, missionRewardsScreen)
SCENE_NEEDS(MissionUIManager, missionIntroScreen, missionRewardsScreen)

void MissionUIManager::ShowIntro(const ParkingSpotEnterData& ride, const GameRewardData&,
                                 std::function<void(bool)> introAction)
{
    missionIntroScreen->Show(ride, std::move(introAction));
}

void MissionUIManager::ShowRewards() { missionRewardsScreen->Show(); }

AnalyticsEvent MissionUIManager::RideEvent(std::string name)
{
    const RegularMission& ride = *MissionManager::Instance()->GetMission();
    return KRVFirebaseEventsManager::RideEvent(std::move(name), {ride.CharacterName, "regular",
                                                                 GlobalLocalisation::GetTextOrKey(ride.StartPointName),
                                                                 GlobalLocalisation::GetTextOrKey(ride.EndPointName)});
}

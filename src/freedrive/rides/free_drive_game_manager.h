// One ride after another: a passenger asks for a ride, gets in, is driven to a goal, gets out and pays.
//
// The parking spots tell when the car stands at one, the passengers when they sit or are out, and the screens what the player
// wants.
#pragma once

#include "freedrive/free_drive_character_manager.h"
#include "freedrive/places/free_drive_point_manager.h"
#include "freedrive/rides/free_drive_reward.h"
#include "freedrive/rides/mission_manager.h"

class FreeDriveGameManager : public Newest<FreeDriveGameManager>
{
    COMPONENT(FreeDriveGameManager)

public:
    Ref<::FreeDriveReward> FreeDriveReward;
    Ref<::FreeDrivePointManager> FreeDrivePointManager;
    Ref<::FreeDriveCharacterManager> FreeDriveCharacterManager;

    GameManagerModel CurrentGameManager;       // what the ride brings
    ParkingSpotEnterData parkingSpotEnterData; // the ride in hand, or the last one

    // The arrows to where the passenger wants to go.
    void StartNavigation();
    void ResetCarPoint() const; // the car moves to the middle of the passenger's bay

    void AbortMission(); // the passenger is gone, and the player drives on alone in a car as good as new

private:
    void OnStart() override;
    void OnDestroy() override;

    void ParkingSpotEnterTrigger(const ParkingSpotEnterData& data);
    void OnAnswer(bool accepted);
    void OnAccept(MissionState state);
    void OnReject();
    Routine OnPickUpAnimationComplete();
    void ParkingSpotExitTrigger();
    void WinGame();
    void NextGame();
    void RideAgain(MissionState state);
    Routine BoardAgain(MissionState state);
    void ReStoreFullHealth() const;
    void ForgetWay() const;
    Routine TellOfOtherSide() const;
    bool isRepaired = false; // for this passenger
};

// One ride after another: a passenger asks for a ride, gets in, is driven to a goal, gets out and pays.
//
// The parking spots tell when the car stands at one, the passengers when they sit or are out, and the screens what the player
// wants.
#pragma once

#include "freedrive/free_drive_character_manager.h"
#include "freedrive/places/free_drive_point_manager.h"
#include "freedrive/rides/game_manager_base.h"
#include "freedrive/rides/mission_manager.h"

class FreeDriveGameManager : public GameManagerBase
{
    COMPONENT(FreeDriveGameManager)

public:
    Ref<::FreeDriveReward> FreeDriveReward;
    Ref<::FreeDrivePointManager> FreeDrivePointManager;
    Ref<::FreeDriveCharacterManager> FreeDriveCharacterManager;
    Ref<Object> FreeDriveSmartCarManager; // of a scene that brings cars of its own

    static Ref<FreeDriveGameManager> Instance();

    ParkingSpotEnterData parkingSpotEnterData; // the ride in hand, or the last one

    void StartNavigation();       // the arrows to where the passenger wants to go
    void AbortMission();          // the passenger is gone, and the player drives on alone in a car as good as new
    void MoveToNextPickupPoint(); // the car: for developers

    void InitGame() override;
    void ContinueGame() override;
    void NextGame() override;
    // Once more with the same passenger, from where the car stands; a ride that has ended begins at its start.
    void ReTryGame() override;
    void RePlayGame() override;
    void ReTryGameWithNewCar() override;
    void WinGame() override;

private:
    void OnStart() override;
    void OnDestroy() override;

    void ParkingSpotEnterTrigger(const ParkingSpotEnterData& data);
    void OnAnswer(bool accepted);
    void OnAccept(MissionState state);
    void OnReject();
    Routine OnPickUpAnimationComplete();
    void ParkingSpotExitTrigger();
    void TakeFare(); // once for each ride
    void RideAgain(MissionState state);
    Routine BoardAgain(MissionState state);
    void ForgetWay() const;
    Routine TellOfOtherSide() const;

    bool isRepaired = false; // for this passenger
};

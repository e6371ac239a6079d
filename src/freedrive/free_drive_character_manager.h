// Knows the passenger who rides along in free drive, and those who wait for their turn.
#pragma once

#include "vehicle/characters/free_drive_passengers.h"
#include "vehicle/characters/main_character.h"

#include <functional>

class FreeDriveCharacterManager : public FreeDrivePassengers
{
    COMPONENT(FreeDriveCharacterManager)

public:
    Ref<Object> ActiveCharcterHeader, DeActiveCharcterHeader; // the parents of passengers in use, and of those put away
    Ref<MainCharacter> CurrentCharacter;
    std::vector<Ref<MainCharacter>> ActiveCharcterPool, FreeCharcterPool;
    std::function<void()> OnGetInAnimationComplete, OnGetOutAnimationComplete;

    void GetInAnimationComplete() override;
    void GetOutAnimationComplete() override;

private:
    Routine EndRide();
};

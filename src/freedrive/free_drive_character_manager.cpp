#include "freedrive/free_drive_character_manager.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(FreeDriveCharacterManager, ActiveCharcterHeader, DeActiveCharcterHeader)

void FreeDriveCharacterManager::GetInAnimationComplete()
{
    if (!CurrentCharacter) return;
    CurrentCharacter->GetInAnimationComplete();
    if (OnGetInAnimationComplete) OnGetInAnimationComplete();
}

void FreeDriveCharacterManager::GetOutAnimationComplete()
{
    if (!CurrentCharacter) return;
    CurrentCharacter->GetOutAnimationComplete();
    StopRoutines(); // each of its animators tells
    StartRoutine(EndRide());
}

Routine FreeDriveCharacterManager::EndRide()
{
    co_await Seconds(2);
    if (OnGetOutAnimationComplete) OnGetOutAnimationComplete();
    if (!CurrentCharacter) co_return;
    CurrentCharacter->ResetParent(ActiveCharcterHeader);
    if (std::erase(ActiveCharcterPool, CurrentCharacter)) FreeCharcterPool.push_back(CurrentCharacter);
}

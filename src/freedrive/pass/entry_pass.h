// Between two free drives the player waits for some minutes, unless videos or coins open them at once.
//
// A wait begins with each start of the game, with the entry itself, and again at the end of the drive. It ends only when
// EndIfOver is called. What it costs stands in OpenWorldVariables.
#pragma once

#include "economy/gifts/reward_system.h"

namespace entry_pass
{

void StartTimer(); // nothing happens during a wait
RewardSystem::Wait Remaining();
int Minutes();                     // the whole wait
RewardSystem::Wait AfterLeaving(); // until the next drive, if the player leaves the running one now
bool EndIfOver();                  // true: it has ended just now

// The player has waited or paid: he may look around until a drive begins.
void Open();
bool IsOpen();
bool MayDrive(); // now: he has, or no wait runs
void Use();
// Past the screen that asks for it. The next wait begins, but whoever turns back before he has driven may still drive.
void Enter();

// Takes the prices that the studio has set. What can't be read changes none.
void ReadPrices();

}

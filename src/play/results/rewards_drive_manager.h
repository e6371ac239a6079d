// Where a screen leads that has just given the player a car.
#pragma once

namespace RewardsDriveManager
{
void NextLevel(); // home where there is none
void OpenHome();
}

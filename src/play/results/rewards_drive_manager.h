// Where a screen leads that has just given the player a car.
#pragma once

namespace RewardsDriveManager
{
void NextLevel(); // the one that follows a win, else the newest
void OpenHome();
}

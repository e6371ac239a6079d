// Where the player stands in the game, and what a won level opens.
#pragma once

namespace framework::GameHelper
{

bool IsUsingWorlds();
bool IsCurrentLevelLastInWorld(); // false where there are no worlds
bool IsCurrentLevelLastInGame();  // both false where no level is selected
bool IsNextWorldUnlocked();

// The selected level has been won: unlocks the next level, or the next world after the last of its levels,
// where these unlock with completion; after the last of all the game is won. Saves. Without a selected level nothing happens.
void ProcessCurrentLevelComplete();

}

// Two result screens offer the prize two or three times over for a video: what statistics hear of it.
#pragma once

#include "engine/storage/stored.h"

namespace coin_multiplier
{
inline Stored<int> MultiplayerCount{"MultiplayerCount", 0};         // offers so far, after races and free drives
int NextOffer();                                                    // they take turns: three times as many, then twice
void CountOffer(int multiplier, const char* action);                // "shown" or "tap"
void CountWatched(int multiplier, const char* unlockType, int all); // all coins of the drive, multiplied
}

// Two result screens offer the prize two or three times over for a video: what statistics hear of it.
#pragma once

namespace coin_multiplier
{
void CountOffer(int multiplier, const char* action);                // "shown" or "tap"
void CountWatched(int multiplier, const char* unlockType, int all); // all coins of the drive, multiplied
}

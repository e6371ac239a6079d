// The first offers after a drive are explained. What has been is stored under marks that older scenes know, too: their hands and
// hints show where such a mark is missing.
#pragma once

#include "core/once.h"

namespace first_offers
{

inline bool AreKnown() { return WasOnce("LevelEndOnBoarding"); }

// A car was on offer: nothing points at the looks of the player's own any more.
inline void CarShown()
{
    for (const char* mark : {"custTut", "custTuthand"}) Once(mark);
}

// The player has seen new looks for his car, or changed them in the garage.
inline void End()
{
    for (const char* mark : {"LevelEndOnBoarding", "custTut", "custTuthand", "custTuthandDrive", "custTuthandPrice"})
        Once(mark);
}

}

// The first offers after a drive are explained. What has been is stored under marks that older scenes know, too: their hands and
// hints show where such a mark is missing.
#pragma once

#include "core/once.h"
#include "core/state/cars.h"

namespace first_offers
{

inline constexpr std::string_view TooHigh = "kv_czy_001"; // what a hand points at lies behind this car

inline bool AreKnown() { return WasOnce("LevelEndOnBoarding"); }

// Counts the level ends that show a car; while the offers are new, only those at which they can be explained.
inline Stored<int> OnboardingLevelEndCount{"OnboardingLevelEndCount", 0, Saves::Later};
inline void CountLevelEnd()
{
    if (AreKnown() || KRVGameConstants::car.CarName != TooHigh) OnboardingLevelEndCount = OnboardingLevelEndCount + 1;
}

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

// Tells the driver in time that the next goal is a spot at the kerb, and on which side: once neither a corner nor a crosswalk lies
// before it any more. Spots with little room have words of their own.
#pragma once

#include "vehicle/drive/level_controller.h"

class SpotAhead
{
public:
    void Drive(const LevelController& level); // each frame
    // Now, if it is time. True once the spot that is next has been told of.
    bool Tell(const LevelController& level);
    // What is said at a goal on the way: only to follow the arrows. That would lead past the spot.
    static bool IsPlain(const LocalisableText& text) { return text.Data.empty() || text.Data == "Goal.Passed"; }

private:
    int told = -1;     // the number of that goal
    double looked = 0; // game time
};

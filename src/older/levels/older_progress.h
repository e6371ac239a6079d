// How far the player is, as the level buttons of the older screens read it: "Level7" is 0 while the seventh level is locked, 1
// once it is open, and its stars + 1 once it is won.
#pragma once

#include "core/state/modes.h"
#include "engine/storage/stored.h"

namespace older_progress
{

inline Stored<int> Of(int level) { return {"Level" + std::to_string(level), 0}; }

// What was won and opened meanwhile, on whichever screen. Nothing is taken back.
void CatchUp();

}

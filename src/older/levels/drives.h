// Drives that the older screens begin: they end in an older level end, and so do those that it begins.
//
//     older_drives::Begin("LevelEnd", 7, ChapterMode::Career);
//     older_drives::Next();     // on that level end
#pragma once

#include "core/state/modes.h"
#include "engine/core/component.h"

#include <string>

namespace older_drives
{

void Begin(const std::string& end, int levelNoRelative, ChapterMode chapter);
// 1 by day, 2 at dusk, 3 by night, 4 in fog, 5 in snow.
void BeginFreeDrive(const std::string& end, int kind);

inline int freeDrive = 0; // the last one of these; 0: none

void End(Component& levelEnd); // what every drive does that is over
bool HasLostOften();           // counts one more loss; true where the next level is open for that

void Next(); // opens it, where enough losses have done so; after the last one to the hub
void Again();

inline std::string levelSelect = "LevelSelect"; // the scene of the one that was open last

}

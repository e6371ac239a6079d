// Whether what the game remembers reaches the disk.
#pragma once

#include <string_view>

namespace engine::preferences
{

// False while nothing new is kept: the disk is full, or the folder can't be written. What was set since is saved as soon as
// a later Save works.
bool AreKept();

// Saves go into a log first. This brings a long one into the file itself, which takes as long as the disk: for moments in which
// nothing moves, such as behind a loading screen. The end of the game does the same.
void CopyLog();

// This key is there after a damaged file was read, until the player has been told: what is absent may have been there.
inline constexpr std::string_view WereBroken = "WasBroken";

}

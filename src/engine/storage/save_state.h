// Whether what the game remembers reaches the disk.
#pragma once

#include <string_view>

namespace engine::preferences
{

// False while nothing new is kept: the disk is full, or the folder can't be written. What was set since is saved as soon as
// a later Save works.
bool AreKept();

// This key is there after a damaged file was read, until the player has been told: what is absent may have been there.
inline constexpr std::string_view WereBroken = "WasBroken";

}

// Whether what the game remembers reaches the disk.
#pragma once

namespace engine::preferences
{

// False while nothing new is kept: the disk is full, or the folder can't be written. What was set since is saved as soon as
// a later Save works.
bool AreKept();

}

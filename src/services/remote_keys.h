// The keys that the studio sets from afar, and where their values go.
#pragma once

#include <string_view>
#include <vector>

// Writes the active values to the game. One that is not what its key needs is logged, and the game keeps its old one.
void TakeRemoteValues();

std::vector<std::string_view> RemoteKeys();

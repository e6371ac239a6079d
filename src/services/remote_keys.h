// The keys that the studio sets from afar, and where their values go.
#pragma once

#include <string_view>
#include <vector>

// Writes the active values to the game, one after the other. Throws at the first that is not what its key needs: what
// came before it keeps its new value, the rest its old one.
void TakeRemoteValues();

std::vector<std::string_view> RemoteKeys();

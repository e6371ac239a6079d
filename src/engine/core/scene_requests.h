// What was asked of scene.h and has not happened yet, and what may be asked for soon.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine::scenes
{

// Whether another scene takes the place of those that are there, once this frame is over.
bool IsChangeDue();
// The one that will do so, now or once it is read. Empty: those that are there stay.
std::string_view Next();
// Whether scenes were asked for that aren't there yet.
bool AreComing();

// Reads the files of scenes that will probably be wanted next. Those that load in the background find them there.
void ReadAhead(const std::vector<std::string>& names);
bool IsReadAhead(); // and not taken yet
void ForgetAhead(); // the player went elsewhere

}

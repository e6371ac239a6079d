// What was asked of scene.h and has not happened yet.
#pragma once

#include <string_view>

namespace engine::scenes
{

// Whether another scene takes the place of those that are there, once this frame is over.
bool IsChangeDue();
// The one that will do so, now or once it is read. Empty: those that are there stay.
std::string_view Next();
// Whether scenes were asked for that aren't there yet.
bool AreComing();

}

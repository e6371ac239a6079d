// What a level wants of the game's sound. The AudioManager of ui/ listens.
#pragma once

#include "engine/core/event.h"

namespace level_sound
{
inline Event<bool> muteEffects; // behind a screen that lies over the road
}

// What the boot bar waits for. The services raise these, under names of their own.
#pragma once

#include "engine/core/event.h"

#include <string>

namespace boot
{

inline Event<> analyticsReady;
inline Event<> adsReady;
inline Event<std::string> remoteValuesFetched; // also after an error

}

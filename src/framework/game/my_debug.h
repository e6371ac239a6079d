// How much of the log is shown, under the names that scenes use.
#pragma once

#include "engine/core/log.h"

namespace framework::MyDebug
{

enum class DebugLevelType { Information, Warning, Error, None = 99 };

inline void SetDebugLevel(DebugLevelType level)
{
    using engine::log::Level;
    engine::log::SetLowest(static_cast<Level>(static_cast<int>(level) + static_cast<int>(Level::Info)));
}

}

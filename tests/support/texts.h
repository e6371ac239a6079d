// What the game says, by the keys of its texts: better words break no test.
#pragma once

#include "engine/ui/interface.h"
#include "framework/localisation/global_localisation.h"

// The key itself where there is no such text.
inline std::string Said(std::string_view key) { return framework::GlobalLocalisation::GetTextOrKey(key); }

inline bool Says(std::string_view key) { return engine::ui::Shows(Said(key)); }

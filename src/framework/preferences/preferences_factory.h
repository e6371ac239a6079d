// What the framework remembers between runs: the engine's store, and flags that answer once for each
// installation.
#pragma once

#include "engine/storage/preferences.h"

#include <string>
#include <string_view>

namespace framework::PreferencesFactory
{

using namespace preferences; // GetInt, SetInt, ..., Has, Delete, Save

// A flag is a key that holds 1.
inline bool IsFlagSet(std::string_view key) { return GetInt(key) == 1; }
inline void SetFlag(std::string_view key) { SetInt(key, 1); }
inline void ClearFlag(std::string_view key) { Delete(key); }
// Sets and saves the flag and answers true the first time that it is asked; with setAfterKey not before that
// other flag is set.
bool CheckAndSetFlag(std::string_view key, std::string_view setAfterKey = "");

}

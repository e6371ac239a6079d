#include "framework/preferences/preferences_factory.h"

bool framework::PreferencesFactory::CheckAndSetFlag(std::string_view key, std::string_view setAfterKey)
{
    if (!setAfterKey.empty() && !IsFlagSet(setAfterKey)) return false;
    if (IsFlagSet(key)) return false;
    SetFlag(key);
    Save();
    return true;
}

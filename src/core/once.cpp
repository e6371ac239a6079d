#include "core/once.h"

#include "engine/storage/preferences.h"

bool WasOnce(std::string_view key) { return preferences::Has(key); }

bool Once(std::string_view key)
{
    if (WasOnce(key)) return false;
    preferences::SetText(key, "oneTime");
    preferences::Save();
    return true;
}

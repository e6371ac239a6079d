// The flag of each country, from the resource "LocaleFlags".
#pragma once

#include "engine/core/assets.h"
#include "engine/ui/sprite.h"

struct LocaleFlagSet
{
    std::string Locale; // "de_DE"
    Ref<Sprite> Flag;
};

class LocaleFlagMapping : public DataAsset
{
    SCENE_CLASS(LocaleFlagMapping)

public:
    Ref<Sprite> DefaultFlag;
    std::vector<LocaleFlagSet> FlagToLocales;

    Sprite* GetLocaleFlag(std::string_view Locale) const; // in any letter case
};

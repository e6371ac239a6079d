// A level that is driven in a city: its scene comes with those of the city's parts.
#pragma once

#include "framework/items/level.h"

class CityLevel : public Level
{
    SCENE_CLASS(CityLevel)

public:
    std::vector<std::string> mapParts; // scenes; the first is loaded alone, before all others
    virtual bool IsRace() const { return false; }
};

// A level that is driven in a city: its scene comes with those of the city's parts.
#pragma once

#include "core/state/modes.h"

class CityLevel : public Level
{
    SCENE_CLASS(CityLevel)

public:
    std::vector<std::string> mapParts; // scenes; the first is loaded alone, before all others
    virtual bool IsRace() const { return false; }
};

// A level of the career.
class CampusLevel : public CityLevel
{
    SCENE_CLASS(CampusLevel)

public:
    CAMPUSDIFFICULTY Difficulty = CAMPUSDIFFICULTY::NOVICE;
    std::string VehicleName; // the id of a car that it lends the player; empty: none
    bool isExam = false;     // a driving test
};

// A race against one opponent: the cars to choose from, their state, and where it is driven.
#pragma once

#include "core/state/city_level.h"

class MultiplayerLevel : public CityLevel
{
    SCENE_CLASS(MultiplayerLevel)

public:
    MultiplayerLevel() { mode = GameMode::Challenge; }

    std::string VehicleName;
    int RulesTarget = 0;
    int AIHealth = 3;                    // of 4 parts
    std::vector<Ref<Object>> AIVehicles; // templates of opponents; the first is the one of this race

    bool IsRace() const override { return true; }

    // The first one whose car is at hand and isn't the player's; none where there is no such.
    Object* GetAIVehicle(const std::string& playerCarName) const;
    std::string GetAIVehicleName() const; // of any
};

// The cars that are not for sale: each comes together from its own blueprints, which lie hidden in the free city.
#pragma once

#include "engine/core/assets.h"
#include "engine/storage/stored.h"
#include "engine/ui/sprite.h"

struct BlueprintsData
{
    std::string key; // the car's id
    int count = 0;   // how many it needs
    Ref<Sprite> image;
};

class BlueprintDataSO : public DataAsset
{
    SCENE_CLASS(BlueprintDataSO)

public:
    std::vector<BlueprintsData> data;

    const BlueprintsData* Find(std::string_view key) const; // none where the car has no blueprints of its own
    int CountForKey(std::string_view key) const;            // 0 for such a one
};

// Those that the player has found.
inline Stored<int> BluePrintsOf(const std::string& car) { return {car + "_bp", 0}; }
inline Stored<int> RareBluePrintsCollected{"r_b_collected", 0}; // of all cars

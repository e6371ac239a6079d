#include "garage/blueprints/blueprint_data.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(BlueprintsData, key, count, image)
SCENE_FIELDS(BlueprintDataSO, data)

const BlueprintsData* BlueprintDataSO::Find(std::string_view key) const
{
    const auto found = std::ranges::find(data, key, &BlueprintsData::key);
    return found == data.end() ? nullptr : &*found;
}

int BlueprintDataSO::CountForKey(std::string_view key) const
{
    const BlueprintsData* car = Find(key);
    return car ? car->count : 0;
}

// What grows on lawns near the streets: tufts of grass, and flowers here and there.
#pragma once

#include "city/city_map.h"
#include "engine/core/object.h"

namespace city
{

class Lawns
{
public:
    // Below the parent, a few renderers for each part of the city.
    void Plant(const CityMap& map, engine::Object& parent);

private:
    std::unique_ptr<engine::Model> grass, flowers, verge;
};

}

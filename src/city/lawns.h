// What grows on lawns near the streets: tufts of grass, and flowers here and there; and the rows of the fields.
#pragma once

#include "engine/core/object.h"
#include "engine/render/model.h"

#include <array>

namespace city
{

class CityMap;

// What grows on a part of the city.
struct LawnTile
{
    enum Kind { Grass, Flowers, Verge, Crops, Wheat } kind;
    std::vector<Matrix4> places;
};
std::vector<LawnTile> PlanLawns(const CityMap& map);

class Lawns
{
public:
    void Plant(const CityMap& map, engine::Object& parent);

private:
    std::array<std::unique_ptr<engine::Model>, 5> models; // by kind
};

}

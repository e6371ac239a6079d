// A city as its plan makes it: the road graph, the ground and the streets. Read by workers while a level loads.
#pragma once

#include "city/ground.h"
#include "city/lawns.h"
#include "city/road_graph.h"
#include "engine/core/assets.h"

namespace city
{

class CityMap final : public engine::Asset
{
    SCENE_CLASS(CityMap)

public:
    CityMap(Plan plan);

    Plan plan;
    Terrain terrain;
    StreetNetwork network;
    RoadGraph roads;
    Ground ground;
    // A model for each tile.
    std::vector<std::unique_ptr<engine::Model>> streetTiles, groundTiles;
    std::vector<LawnPatch> lawns;
    std::vector<LawnTile> lawnTiles;
    std::vector<std::shared_ptr<const void>> surfaces; // their triangles, sorted for the physics

    static constexpr std::string_view Endings[] = {".city"};
    static std::unique_ptr<CityMap> Read(const std::filesystem::path& file);
};

}

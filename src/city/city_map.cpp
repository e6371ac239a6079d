#include "city/city_map.h"

#include "city/lanes.h"
#include "city/street_meshes.h"
#include "engine/core/log.h"
#include "engine/physics/physics.h"

#include <future>

namespace city
{

SCENE_FIELDS(CityMap)

CityMap::CityMap(Plan read) : plan(std::move(read)), terrain(plan), network(plan, terrain), ground(network, terrain)
{
    constexpr float Tile = 128; // metres
    auto lanes = std::async(std::launch::async, [this] { return MakeRoadGraph(network); });
    auto streets = std::async(std::launch::async, [this] {
        MeshTiles meshes(Tile);
        BuildStreets(network, terrain, meshes);
        return meshes.Finish(false);
    });
    MeshTiles meshes(Tile);
    lawns = ground.Build(plan, meshes);
    groundTiles = meshes.Finish(true);
    streetTiles = streets.get();
    roads = lanes.get();
    lawnTiles = PlanLawns(*this);
    for (const auto* tiles : {&groundTiles, &streetTiles})
        for (const auto& tile : *tiles) surfaces.push_back(engine::physics::SortTriangles(*tile));
}

std::unique_ptr<CityMap> CityMap::Read(const std::filesystem::path& file)
{
    return std::make_unique<CityMap>(Plan::Read(file));
}

}

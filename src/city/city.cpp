#include "city/city.h"

#include "engine/core/field_types.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"

using namespace engine;

namespace city
{

void City::OnCreate()
{
    RoadGraph::current = &map->roads;
    const Model* kit = resources::Load<Model>("Models/Roads");
    for (const char* name : {"Asphalt", "Matte", "Paving", "Grass"})
        materials.push_back(*std::ranges::find(kit->materials, name, [](const auto& each) { return each->name; }));
    Ref<Material> water = materials[1]->Copy();
    water->roughness = 0.06f;
    materials.push_back(water);
    ShowTiles(map->groundTiles, "grass");
    ShowTiles(map->streetTiles, "street");
}

void City::OnDestroy()
{
    if (RoadGraph::current == &map->roads) RoadGraph::current = nullptr;
}

void City::ShowTiles(const std::vector<std::unique_ptr<Model>>& tiles, const char* tag)
{
    Object& group = CreateObject(tag, &Owner());
    for (const auto& model : tiles)
    {
        model->materials = materials;
        Object& tile = CreateObject("Tile", &group);
        tile.tag = tag;
        tile.Add<MeshRenderer>().model = model.get();
        tile.Add<MeshCollider>().friction = 0.9f;
    }
}

}

SCENE_FIELDS(city::City, map)
SCENE_NEEDS(city::City, map)

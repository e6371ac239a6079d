#include "city/city.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"

using namespace engine;

namespace city
{

namespace
{
constexpr const char* Tile = "Tile"; // the name of all pieces of ground and street
}

std::function<void()> City::GetReady()
{
    if (!map || !kit || RoadGraph::Current()) return {};
    furnisher = std::make_unique<Furnisher>(*map, *kit);
    return [this] { furnisher->Furnish(); };
}

void City::OnCreate()
{
    if (RoadGraph::Current()) return Owner().Destroy(); // a level that can be started alone brings one too
    if (!furnisher)
        if (const auto furnish = GetReady()) furnish();
    RoadGraph::current = &map->roads;
    current = this;
    for (Junction& junction : map->roads.junctions) // of the last level
    {
        junction.lightsAhead = 0;
        junction.isDirected = false;
    }
    RoadGraph::Arrives()(map->roads);
    const Model* roads = resources::Load<Model>("Models/Roads");
    for (const char* name : {"Asphalt", "Matte", "Paving", "Grass", "Field"})
        materials.push_back(*std::ranges::find(roads->materials, name, [](const auto& each) { return each->name; }));
    Ref<Material> water = materials[1]->Copy();
    water->roughness = 0.06f;
    materials.push_back(water);
    for (const Stuff wet : {Stuff::Asphalt, Stuff::Paving})
    {
        Ref<Material> dry = materials[static_cast<size_t>(wet)]->Copy();
        dry->roughness = 0.96f; // as tyres: neither rain nor snow lies there
        materials.push_back(dry);
    }
    ShowTiles(map->groundTiles, "grass", false);
    ShowTiles(map->streetTiles, "street", true); // bridges do
    if (!furnisher) return;
    lawns.Plant(*map, CreateObject("Lawns", &Owner()));
    Object& group = CreateObject("Things", &Owner());
    for (const Thing& thing : furnisher->things) Place(thing, group);
    furnisher.reset();
}

bool City::IsGreen(Vector3 place)
{
    const Area* area = current ? current->map->plan.AreaAt(place) : nullptr;
    if (!area || !current->kit) return true;
    const auto style = current->kit->styles.find(area->style);
    return style == current->kit->styles.end() ? area->surface == Surface::Grass : style->second.isGreen;
}

bool City::IsPaved(Vector3 place)
{
    if (!current) return false;
    const Surface surface = current->map->plan.SurfaceAt(place);
    return surface == Surface::Paving || surface == Surface::Asphalt || current->map->plan.IsWayIn(place);
}

bool City::IsForWalks(const Object& ground, Vector3 place)
{
    if (!current || ground.name != Tile) return false;
    const Surface surface = current->map->plan.SurfaceAt(place);
    return surface != Surface::Asphalt && surface != Surface::Earth && !current->map->plan.IsWayIn(place);
}

bool City::IsVerge(Vector3 place)
{
    if (!current) return false;
    const StreetNetwork& network = current->map->network;
    return std::ranges::any_of(network.pieces, [&](const StreetPiece& piece) {
        const Street& street = network.StreetOf(piece);
        const float besideRoad = piece.line.NearestTo({place.x, 0, place.z}).apart - street.Half();
        return street.HasKerbs() && besideRoad > 0 && besideRoad < street.verge;
    });
}

bool City::IsWater(Vector3 place)
{
    constexpr float Wading = 0.7f; // metres above it
    if (!current || place.y > Wading - Terrain::WaterBelow) return false;
    return std::ranges::any_of(current->map->terrain.Rivers(), [&](const Terrain::Water& river) {
        return river.middle.NearestTo({place.x, 0, place.z}).apart < river.width / 2;
    });
}

void City::OnDestroy()
{
    if (current != this) return; // it has never stood
    RoadGraph::current = nullptr;
    current = nullptr;
}

void City::ShowTiles(const std::vector<std::unique_ptr<Model>>& tiles, const char* tag, bool castShadows)
{
    Object& group = CreateObject(tag, &Owner());
    for (const auto& model : tiles)
    {
        model->materials = materials;
        Object& tile = CreateObject(Tile, &group);
        tile.tag = tag;
        auto& renderer = tile.Add<MeshRenderer>();
        renderer.model = model.get();
        renderer.castsShadow = castShadows;
        tile.Add<MeshCollider>().friction = 0.9f;
    }
}

void City::Place(const Thing& thing, Object& parent)
{
    if (!thing.what) return PlaceFoundation(thing, parent);
    Object& copy = Instantiate(*thing.what, &parent, [&](Object& object) {
        object.SetLocalPosition(thing.position);
        object.SetLocalRotation(AngleAxis(thing.angle, Up));
        object.SetLocalScale(thing.scale);
        if (thing.part) object.Get<MeshRenderer>()->part = thing.part;
        if (thing.signal == None) return;
        TSTrafficLight& light = *lights.emplace_back(object.Get<TSTrafficLight>());
        light.junction = thing.junction;
        light.signal = thing.signal;
    });
    if (std::ranges::any_of(kit->parkedCars, [&](const auto& car) { return car.Get() == thing.what; }))
        parkedCars.push_back(&copy);
}

void City::MakeRoom(Vector3 place, float radius)
{
    if (!current) return;
    for (const Ref<Object>& car : current->parkedCars)
        if (car && glm::distance(car->Position(), place) < radius) Destroy(car);
}

void City::ChangeLights(int junction, int group, Signal to)
{
    if (current) current->map->roads.ChangeLights(junction, group, to, time::Now());
}

void City::PutOutLights(int junction)
{
    if (current) current->map->roads.junctions[junction].isDirected = true;
}

// What lifts a house on a slope.
void City::PlaceFoundation(const Thing& thing, Object& parent)
{
    if (!foundation)
    {
        foundation = Model::Box(Vector3(1), paints::Concrete.color);
        foundation->materials[0]->roughness = 0.9f;
    }
    Object& block = CreateObject("Foundation", &parent);
    block.SetLocalPosition(thing.position);
    block.SetLocalRotation(AngleAxis(thing.angle, Up));
    block.SetLocalScale(thing.scale);
    block.Add<MeshRenderer>().model = foundation.get();
    block.Add<BoxCollider>();
}

void City::OnFrame()
{
    constexpr int Dark = -1;
    for (const auto& light : lights)
    {
        if (!light) continue;
        const RoadGraph& roads = map->roads;
        Signal now = roads.SignalAt(light->junction, light->signal, time::Now());
        if (const bool isForCars = light->yellow; !isForCars)
            now = roads.MaySetOffOnFoot(light->junction, light->signal, time::Now()) ? Signal::Green : Signal::Red;
        light->Play(roads.junctions[light->junction].isDirected ? Dark : static_cast<int>(now));
    }
}

}

SCENE_FIELDS(city::City, map, kit)
SCENE_NEEDS(city::City, map)

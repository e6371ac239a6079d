#include "city/furnisher.h"

#include "city/street_meshes.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "engine/physics/collider.h"

#include <algorithm>

SCENE_FIELDS(city::CityStyle, houses, setback, gap, garden, pavement, apart, isGreen)
SCENE_FIELDS(city::CityKit, styles, lamp, parkLamp, sign, trafficLight, trafficLightArm, walkLight, parapet,
             bridgeLeaves, parkedCars, landmarks)

namespace city
{

namespace
{
using engine::Object;

// Asks on any thread; Object::Get may not.
const engine::BoxCollider* WallsOf(const Object& what)
{
    for (const auto& component : what.Components())
        if (const auto* box = dynamic_cast<const engine::BoxCollider*>(component.get())) return box;
    return nullptr;
}

}

Furnisher::Furnisher(const CityMap& map, const CityKit& kit) : map(map), kit(kit) { FindNamed(); }

void Furnisher::FindNamed()
{
    auto find = [&](const std::string& name) {
        const auto [entry, isNew] = named.try_emplace(name);
        if (isNew) entry->second = engine::resources::Load<Object>(name);
        return entry->second;
    };
    for (const Place& place : map.plan.places)
        if (!find(place.name))
            place.Problem(fmt::format(
                "there is no template \"{}\"{}", place.name,
                engine::text::DidYouMean(engine::text::Nearest(place.name, engine::resources::List<Object>("")))));
    for (const StreetPiece& piece : map.network.pieces)
        if (const Street& street = map.network.StreetOf(piece); !street.trees.empty()) find(street.trees);
    for (const Area& area : map.plan.areas)
    {
        for (const std::string& tree : engine::text::Split(area.trees, ','))
            if (!area.trees.empty() && !find(tree)) area.Problem(fmt::format("there is no template \"{}\"", tree));
        if (area.style.empty() || kit.styles.contains(area.style)) continue;
        std::vector<std::string> known;
        for (const auto& [name, style] : kit.styles) known.push_back(name);
        area.Problem(fmt::format("there is no style \"{}\"{}", area.style,
                                 engine::text::DidYouMean(engine::text::Nearest(area.style, known))));
    }
}

void Furnisher::Furnish()
{
    AddPlaces();
    for (const StreetPiece& piece : map.network.pieces)
        for (const float side : {1.0f, -1.0f}) AddHouses(piece, side);
    for (const StreetPiece& piece : map.network.pieces)
    {
        signs.clear();
        AddSigns(piece);
        if (piece.opening.to > 0 && kit.bridgeLeaves)
        {
            const float middle = (piece.opening.from + piece.opening.to) / 2;
            Add({kit.bridgeLeaves, piece.line.At(middle), HeadingOf(piece.line.WayAt(middle))});
        }
        for (const float side : {1.0f, -1.0f}) AddAlong(piece, side);
    }
    for (const Node& node : map.network.nodes) AddJunction(node);
    for (const Area& area : map.plan.areas) AddTrees(area);
    AddParkedCars();
    AddBanks();
    // What is culled together stands together.
    auto tileOf = [](const Thing& thing) {
        constexpr float Tile = 64;
        return std::pair(std::floor(thing.position.x / Tile), std::floor(thing.position.z / Tile));
    };
    std::ranges::stable_sort(things, {}, tileOf);
}

// A house's walls, or what its collider fills.
Furnisher::Footprint Furnisher::FootprintOf(const Object& what, Vector3 position, float angle)
{
    Vector3 size(1), center(0);
    if (const auto* box = WallsOf(what)) size = box->size, center = box->center;
    const engine::Quaternion turn = engine::AngleAxis(angle, engine::Up);
    return {Flat(position + turn * Vector3(center.x, 0, center.z)), Flat(turn * Vector3(size.x / 2, 0, 0)),
            Flat(turn * Vector3(0, 0, size.z / 2))};
}

bool Furnisher::IsFree(const Footprint& own) const
{
    for (const float x : {-1.0f, -0.33f, 0.33f, 1.0f})
        for (const float z : {-1.0f, 0.0f, 1.0f})
        {
            const Vector2 point = own.middle + own.right * x + own.ahead * z;
            if (map.ground.IsStreet(point) || map.terrain.RiverDepthAt(point) > 0.05f) return false;
        }
    // Apart along one of their sides.
    auto isApart = [](const Footprint& a, const Footprint& b) {
        for (Vector2 axis : {a.right, a.ahead, b.right, b.ahead})
        {
            const Vector2 way = glm::normalize(axis);
            auto reach = [&](const Footprint& each) {
                return std::abs(glm::dot(each.right, way)) + std::abs(glm::dot(each.ahead, way));
            };
            constexpr float Touch = 0.05f;
            if (std::abs(glm::dot(b.middle - a.middle, way)) > reach(a) + reach(b) - Touch) return true;
        }
        return false;
    };
    return std::ranges::all_of(taken.At(own.middle), [&](const Footprint& each) { return isApart(own, each); });
}

// With one of its corners: where streets meet, pavements are round.
bool Furnisher::ReachesPavement(const Footprint& own) const
{
    constexpr float Room = 1.2f;
    for (const float x : {-Room, Room})
        for (const float z : {-Room, Room})
            if (map.ground.IsStreet(own.middle + own.right * x + own.ahead * z)) return true;
    return false;
}

void Furnisher::Take(const Footprint& own)
{
    const Vector2 reach = glm::abs(own.right) + glm::abs(own.ahead) + 14.0f; // and half of the next one
    taken.Add(own.middle - reach, own.middle + reach, own);
}

bool Furnisher::IsTaken(Vector2 point) const
{
    return std::ranges::any_of(taken.At(point), [&](const Footprint& each) {
        const Vector2 apart = point - each.middle;
        return std::abs(glm::dot(apart, each.right)) < glm::dot(each.right, each.right) &&
               std::abs(glm::dot(apart, each.ahead)) < glm::dot(each.ahead, each.ahead);
    });
}

bool Furnisher::IsUnderRoof(Vector2 tree) const
{
    constexpr float Crown = 2.6f; // metres from the trunk
    return std::ranges::any_of(taken.At(tree), [&](const Footprint& each) {
        const auto isNear = [&](Vector2 side) {
            const float half = glm::length(side);
            return std::abs(glm::dot(tree - each.middle, side / half)) < half + Crown;
        };
        return each.isHouse && isNear(each.right) && isNear(each.ahead);
    });
}

bool Furnisher::IsInField(Vector3 point) const
{
    return std::ranges::any_of(map.plan.areas, [&](const Area& area) { return area.IsField() && area.Holds(point); });
}

bool Furnisher::IsInYard(Vector3 point) const
{
    return std::ranges::any_of(map.plan.areas, [&](const Area& area) { return area.yard && area.Holds(point); });
}

const CityStyle* Furnisher::StyleAt(Vector3 point) const
{
    const Area* area = map.plan.AreaAt(point);
    const auto style = area ? kit.styles.find(area->style) : kit.styles.end();
    return style == kit.styles.end() ? nullptr : &style->second;
}

Vector3 Furnisher::OnGround(Vector3 point) const { return {point.x, map.ground.HeightAt(Flat(point)), point.z}; }

void Furnisher::AddPlaces()
{
    for (const Place& place : map.plan.places)
    {
        const Object* what = named.at(place.name);
        if (!what) continue;
        auto put = [&](Vector3 at, float angle) {
            Footprint footprint = FootprintOf(*what, at, angle);
            if (place.clear > 0) footprint = {Flat(at), Vector2(place.clear, 0), Vector2(0, place.clear)};
            if (!IsInYard(at)) Take(footprint); // there all is left out anyway
            Add({what, std::isnan(at.y) ? OnGround(at) : at, angle});
        };
        if (place.step <= 0)
            for (Vector3 point : place.points) put(point, place.angle);
        else
        {
            const Curve line = Flattened(place.points);
            for (float at = place.step / 2; at < line.Length(); at += place.step)
                put(OnGround(line.At(at)), HeadingOf(line.WayAt(at)) + place.angle);
        }
    }
    for (const Path& path : map.plan.paths) // no tree stands on it
    {
        const Curve line = Flattened(path.points);
        const Vector2 half(path.width / 2, 0);
        for (float at = 0; at < line.Length(); at += path.width / 2) Take({Flat(line.At(at)), half, {0, half.x}});
    }
}

void Furnisher::AddHouses(const StreetPiece& piece, float side)
{
    const Street& street = map.network.StreetOf(piece);
    if (!street.HasKerbs()) return;
    const Object* last = nullptr;
    for (float at = -12; at < piece.line.Length() + 12;)
    {
        const Vector3 out = RightOf(piece.line.WayAt(at)) * side;
        const Vector3 pavement = piece.line.At(at) + out * (street.Half() + SideWidth(street));
        const CityStyle* style = StyleAt(pavement + out * 4.0f);
        constexpr float Look = 2; // metres to the next try
        if (!style || style->houses.empty() || piece.SpanAt(at))
        {
            at += Look;
            continue;
        }
        bool isBuilt = false;
        for (int tries = 0; tries < 4 && !isBuilt; ++tries)
        {
            const Object* house = chance.Pick(style->houses);
            if (!house || house == last) continue;
            const auto* walls = WallsOf(*house);
            const Vector3 size = walls ? Vector3(walls->size) : Vector3(10);
            const float middle = at + size.x / 2;
            const Vector3 away = RightOf(piece.line.WayAt(middle)) * side;
            Vector3 position =
                piece.line.At(middle) + away * (street.Half() + SideWidth(street) + style->setback + size.z / 2 + 0.3f);
            const float turned = HeadingOf(-away);
            Footprint footprint = FootprintOf(*house, position, turned);
            if (!IsFree(footprint)) continue;
            footprint.isHouse = true;
            Take(footprint);
            // Its floor is as high as the ground at its front.
            position.y = map.ground.HeightAt(footprint.middle + footprint.ahead);
            if (!IsInYard(position)) // drawn all the same: the others stay as they are
            {
                AddFoundation(footprint, position.y);
                Add({house, position, turned});
            }
            AddGarden(*style, footprint, position, turned);
            at += size.x + style->gap;
            last = house;
            isBuilt = true;
        }
        if (!isBuilt) at += Look;
    }
}

void Furnisher::AddFoundation(const Footprint& footprint, float floor)
{
    float lowest = floor;
    for (const float x : {-1.0f, 1.0f})
        for (const float z : {-1.0f, 1.0f})
            lowest =
                std::min(lowest, map.ground.HeightAt(footprint.middle + footprint.right * x + footprint.ahead * z));
    if (floor - lowest < 0.05f) return;
    const float height = floor - lowest + 0.3f;
    Add({nullptr,
         {footprint.middle.x, floor - height / 2, footprint.middle.y},
         HeadingOf({footprint.ahead.x, 0, footprint.ahead.y}),
         nullptr,
         {glm::length(footprint.right) * 2 + 0.2f, height, glm::length(footprint.ahead) * 2 + 0.2f}});
}

// On both sides of the way to the door, and behind the house.
void Furnisher::AddGarden(const CityStyle& style, const Footprint& house, Vector3 position, float angle)
{
    if (style.garden.empty()) return;
    const float width = glm::length(house.right), depth = glm::length(house.ahead);
    const engine::Quaternion turn = engine::AngleAxis(angle, engine::Up);
    auto plant = [&](float x, float z) {
        const Object* what = chance.Pick(style.garden);
        const Vector3 at = position + turn * Vector3(x, 0, z);
        const Footprint footprint = FootprintOf(*what, at, angle);
        if (!IsFree(footprint)) return;
        const float turned = angle + chance.Float(-20, 20); // also of what is left out: all others stay as they are
        if (!ReachesPavement(FootprintOf(*what, at, turned)) && !IsInYard(at)) Add({what, OnGround(at), turned});
    };
    for (const float side : {-1.0f, 1.0f})
    {
        plant(side * chance.Float(2.5f, width), depth + chance.Float(1, std::max(1.2f, style.setback - 1)));
        plant(side * (width + style.gap / 2), chance.Float(-depth, depth));
        plant(side * chance.Float(0, width), -depth - chance.Float(3, 7));
    }
}

void Furnisher::AddParkedCars()
{
    if (kit.parkedCars.empty()) return;
    for (const Bay& bay : map.roads.bays)
        if (chance.Float(0, 1) < 0.55f)
        {
            constexpr float ToKerb = 0.2f; // metres: buses need the room
            const Curve& lane = map.roads.lanes[bay.lane].line;
            const Vector3 aside = bay.position - lane.At(lane.NearestTo(bay.position).distance);
            const Thing car{chance.Pick(kit.parkedCars), bay.position + glm::normalize(aside) * ToKerb,
                            HeadingOf(bay.way) + chance.Float(-1.5f, 1.5f)};
            if (!bay.isKeptFree) Add(car); // drawn all the same: the others stay as they are
        }
}

void Furnisher::AddTrees(const Area& area)
{
    if (area.trees.empty()) return;
    std::vector<const Object*> kinds;
    for (const std::string& name : engine::text::Split(area.trees, ','))
        if (const Object* tree = named.at(name)) kinds.push_back(tree);
    if (kinds.empty()) return;
    Vector2 low = Flat(area.points[0]), high = low;
    for (Vector3 point : area.points) low = glm::min(low, Flat(point)), high = glm::max(high, Flat(point));
    for (float x = low.x; x < high.x; x += area.apart)
        for (float z = low.y; z < high.y; z += area.apart)
        {
            const Vector3 at(x + chance.Float(0, area.apart * 0.8f), 0, z + chance.Float(0, area.apart * 0.8f));
            const Object* tree = chance.Pick(kinds);
            constexpr Vector2 Room(1.2f, 0);
            if (map.plan.AreaAt(at) != &area || !IsFree({Flat(at), Room, {0, Room.x}})) continue;
            const float turn = chance.Float(0, 360); // also of a tree that is left out: all others stay as they are
            if (!IsInField(at) && !IsUnderRoof(Flat(at))) Add({tree, OnGround(at), turn});
        }
}

// They keep cars out of the river.
void Furnisher::AddBanks()
{
    if (!kit.parapet) return;
    constexpr float Length = 2.5f;
    for (const Terrain::Water& river : map.terrain.Rivers())
        for (const float side : {-1.0f, 1.0f})
        {
            const Curve bank = river.middle.Beside(side * (river.width / 2 + 7));
            for (float at = Length / 2; at < bank.Length(); at += Length)
                if (const Vector3 point = bank.At(at); !map.ground.IsStreet(Flat(point)))
                    Add({kit.parapet, OnGround(point), HeadingOf(RightOf(bank.WayAt(at)))});
        }
}

}

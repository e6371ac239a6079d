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

Vector3 Level(Vector3 way) { return engine::Normalized({way.x, 0, way.z}); }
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

// ---- In a row beside a street: lamps, trees, and what stands on pavements

bool Furnisher::Roadside::IsInBays(float at) const
{
    return std::ranges::any_of(piece.bays, [&](const BayRow& row) {
        return row.side == side && at > row.Begin() - 0.8f && at < row.End() + 0.8f;
    });
}

float Furnisher::Roadside::BesideDoors(float at) const
{
    constexpr float Corner = 1, Farthest = 9; // metres
    for (const BayRow& row : piece.bays)
        for (const float end : {row.from + Corner, row.to - Corner})
            if (row.side == side && at > row.from && at < row.to && std::abs(at - end) < Farthest) return end;
    return at;
}

bool Furnisher::Roadside::IsByCrossing(float at) const
{
    return std::ranges::any_of(piece.crossings, [&](float crossing) { return std::abs(crossing - at) < 3; });
}

// What stands on its inner side.
bool Furnisher::Roadside::HidesBend(float at) const
{
    constexpr float Reach = 14, Sharp = 0.3f; // metres before and behind; the sine of the turn between them
    const Vector3 before = piece.line.WayAt(at - Reach), behind = piece.line.WayAt(at + Reach);
    return side * glm::dot(RightOf(before), behind) > Sharp;
}

bool Furnisher::HidesSign(const Roadside& road, float at) const
{
    constexpr float Sight = 25; // metres from which it must be seen
    return std::ranges::any_of(signs, [&](const Sign& sign) {
        const float before = sign.back ? at - sign.at : sign.at - at;
        return sign.back == (road.side < 0) && before > -1.5f && before < Sight;
    });
}

void Furnisher::Put(const Roadside& road, const Object* what, float at, float right, float angle)
{
    const Curve& line = road.piece.line;
    const Vector3 out = RightOf(line.WayAt(at)) * road.side, place = line.At(at) + out * right;
    if (IsTaken(Flat(place)) || (at > road.piece.opening.from && at < road.piece.opening.to)) return;
    Add({what, place + engine::Up * (road.street.HasKerbs() ? KerbHeight : 0), HeadingOf(-out) + angle});
}

void Furnisher::AddAlong(const StreetPiece& piece, float side)
{
    const Roadside road{piece, map.network.StreetOf(piece), side};
    if (road.street.lamps && kit.lamp && road.street.kind != StreetKind::Tram) AddLampsAlong(road);
    if (!road.street.trees.empty()) AddTreesAlong(road);
    if (road.street.HasKerbs()) AddOnPavement(road);
}

void Furnisher::AddLampsAlong(const Roadside& road)
{
    const Street& street = road.street;
    const bool isWide = street.kind == StreetKind::Main || street.kind == StreetKind::Motorway;
    const float apart = isWide ? 32.0f : 44.0f, kerb = street.Half() + (street.HasKerbs() ? 0.55f : 1.2f);
    for (float next = road.side > 0 ? 8 : 8 + apart / 2; next < road.piece.line.Length() - 4; next += apart)
        if (const Span* span = road.piece.SpanAt(next); !span || !span->isTunnel)
        {
            const float at = road.BesideDoors(next);
            Put(road, kit.lamp, at, kerb + (road.IsInBays(at) ? Bay::Width : 0), 0);
        }
}

// Between the bays, where there are any.
void Furnisher::AddTreesAlong(const Roadside& road)
{
    const Street& street = road.street;
    const Object* tree = named.at(street.trees);
    const bool hasBays = street.parking != Side::None;
    const auto isBetween = [&](float at) {
        return std::ranges::any_of(road.piece.bays, [&](const BayRow& row) {
            return row.side == road.side && std::abs(at - row.to - 3) < 0.5f;
        });
    };
    if (!tree) return;
    for (float at = 11; at < road.piece.line.Length() - 9; at += hasBays ? 1 : 12)
    {
        if ((hasBays && !isBetween(at)) || road.IsInBays(at) || road.IsByCrossing(at) || road.piece.SpanAt(at))
            continue;
        const float turn = chance.Float(0, 360); // also of a tree that is left out: all others stay as they are
        if (!HidesSign(road, at) && !road.HidesBend(at)) Put(road, tree, at, street.Half() + 1.25f, turn);
    }
}

// Benches and the like, as the style of its houses has them.
void Furnisher::AddOnPavement(const Roadside& road)
{
    const Curve& line = road.piece.line;
    const float length = line.Length();
    if (length <= 20) return;
    const CityStyle* style = StyleAt(line.At(length / 2) + RightOf(line.WayAt(length / 2)) * (road.side * 20));
    if (!style || style->pavement.empty()) return;
    for (float at = chance.Float(10, 10 + style->apart); at < length - 10;
         at += chance.Float(0.6f, 1.4f) * style->apart)
        if (!road.IsByCrossing(at) && !road.piece.SpanAt(at))
            Put(road, chance.Pick(style->pavement), at, road.street.Half() + SideWidth(road.street) - 0.8f, 0);
}

// ---- Signs

// Beside the lanes that lead towards it, and facing them.
void Furnisher::AddSign(const StreetPiece& piece, float at, bool back, const char* part)
{
    constexpr float TurningIn = 4; // metres that a long vehicle swings over the kerb before a bay
    if (!kit.sign) return;
    signs.push_back({at, back});
    const Street& street = map.network.StreetOf(piece);
    const Vector3 way = Level(piece.line.WayAt(at)) * (back ? -1.0f : 1.0f);
    const Roadside road{piece, street, back ? -1.0f : 1.0f};
    const bool isByBays = road.IsInBays(at) || road.IsInBays(back ? at - TurningIn : at + TurningIn);
    const float up = street.HasKerbs() ? KerbHeight : 0, right = street.Half() + 0.6f + (isByBays ? Bay::Width : 0);
    Add({kit.sign, piece.line.At(at) + RightOf(way) * right + engine::Up * up, HeadingOf(-way), part});
}

void Furnisher::AddSigns(const StreetPiece& piece)
{
    const Street& street = map.network.StreetOf(piece);
    if (street.kind == StreetKind::Tram || piece.line.Length() < 14) return;
    for (const float at : piece.crossings)
    {
        AddSign(piece, at - 2.6f, false, "Crossing");
        if (!street.IsOneWay()) AddSign(piece, at + 2.6f, true, "Crossing");
    }
    AddSignsFor(piece, false);
    if (!street.IsOneWay())
        AddSignsFor(piece, true);
    else if (!map.network.nodes[piece.from].isRoundabout)
        AddNoEntry(piece);
}

// On both sides, each turned towards those who would come in round the other corner.
void Furnisher::AddNoEntry(const StreetPiece& piece)
{
    constexpr float Turned = 40; // degrees
    const size_t first = things.size();
    const float at = piece.line.Length() - 2;
    AddSign(piece, at, true, "NoEntry");
    if (things.size() == first) return;
    Thing& left = things[first];
    const Vector3 aside = RightOf(piece.line.WayAt(at));
    Thing right = left;
    right.position += aside * (2 * glm::dot(piece.line.At(at) - left.position, aside));
    left.angle += Turned;
    right.angle -= Turned;
    Add(right);
}

// For the traffic of one direction.
void Furnisher::AddSignsFor(const StreetPiece& piece, bool back)
{
    const Street& street = map.network.StreetOf(piece);
    const float length = piece.line.Length(), begin = back ? length - 7 : 7, end = back ? 5.5f : length - 5.5f;
    const Node &from = map.network.nodes[back ? piece.to : piece.from],
               &to = map.network.nodes[back ? piece.from : piece.to];
    if (street.IsOneWay() && !from.isRoundabout && street.HasKerbs()) AddSign(piece, begin, back, "OneWay");
    if (to.arms.size() == 1) AddSign(piece, begin, back, "DeadEnd");
    if (!from.isRoundabout || !street.IsClosed()) AddLimits(piece, back, from);
    if (to.isRoundabout && !street.IsClosed()) AddSign(piece, back ? end + 9 : end - 9, back, "Roundabout");

    const int number = static_cast<int>(&piece - map.network.pieces.data());
    const auto arm =
        std::ranges::find_if(to.arms, [&](const Arm& each) { return each.piece == number && each.atStart == back; });
    const bool hasRails = std::ranges::any_of(
        to.arms, [&](const Arm& each) { return map.network.StreetOf(each).kind == StreetKind::Tram; });
    if (arm->rule == Rule::Lights) signs.push_back({end, back}); // as good as one
    if (hasRails)
        AddSign(piece, end, back, "RailCrossing");
    else if (arm->rule == Rule::Stop)
        AddSign(piece, end, back, "Stop");
    else if (arm->rule == Rule::Yield)
        AddSign(piece, end, back, "Yield");
}

// The limit, where it is another than on the street before, and again along the way.
void Furnisher::AddLimits(const StreetPiece& piece, bool back, const Node& from)
{
    static constexpr int Speeds[] = {20, 30, 40, 50, 60, 80, 100};
    static constexpr const char* Signs[] = {"Speed20", "Speed30", "Speed40", "Speed50",
                                            "Speed60", "Speed80", "Speed100"};
    constexpr float First = 12, Again = 220, ToTheEnd = 28; // metres
    const float speed = map.network.StreetOf(piece).speed, length = piece.line.Length();
    const auto* limit = std::ranges::find(Speeds, static_cast<int>(speed));
    if (limit == std::end(Speeds)) return;
    const bool changes =
        std::ranges::any_of(from.arms, [&](const Arm& arm) { return map.network.StreetOf(arm).speed != speed; });
    for (float along = changes ? First : Again; along + ToTheEnd < length; along += Again)
    {
        const float at = back ? length - along : along;
        const Span* span = piece.SpanAt(at);
        if (!span || !span->isTunnel) AddSign(piece, at, back, Signs[limit - Speeds]);
    }
}

void Furnisher::AddJunction(const Node& node)
{
    AddCornerLamps(node);
    if (node.signals == 0) return;
    const int junction = static_cast<int>(&node - map.network.nodes.data());
    for (const Arm& arm : node.arms) AddLights(node, arm, junction);
}

// A crossroads is wider than the lamps along its streets reach.
void Furnisher::AddCornerLamps(const Node& node)
{
    constexpr float Wide = 9; // metres from its middle to its arms
    if (!kit.lamp || node.arms.size() < 3 || node.isRoundabout || node.reach < Wide) return;
    for (size_t i = 0; i < node.arms.size(); i += 2)
    {
        const Curve corner = map.network.CornerOf(node, i);
        const float middle = corner.Length() / 2;
        const Vector3 out = -RightOf(corner.WayAt(middle)), place = corner.At(middle) + out * 0.8f;
        if (map.network.StreetOf(node.arms[i]).HasKerbs() && !IsTaken(Flat(place)))
            Add({kit.lamp, place + engine::Up * KerbHeight, HeadingOf(-out)});
    }
}

void Furnisher::AddLights(const Node& node, const Arm& arm, int junction)
{
    const Street& street = map.network.StreetOf(arm);
    const Vector3 in = -arm.out, right = RightOf(in);
    const bool comesIn = !(street.IsOneWay() && arm.atStart);
    const Vector3 line = arm.end + arm.out * (StreetNetwork::StopLineOf(arm) - 0.6f) + engine::Up * KerbHeight;
    const Object* light = street.lanes > 1 ? kit.trafficLightArm : kit.trafficLight;
    if (comesIn && light)
        Add({light, line + right * (street.Half() + 0.5f), HeadingOf(arm.out), nullptr, Vector3(1), junction,
             arm.signal});
    if (!arm.hasCrossing || !kit.walkLight) return;
    const Vector3 crossing = arm.end + arm.out * (StreetNetwork::StripesFrom - 0.3f) + engine::Up * KerbHeight;
    for (const float side : {-1.0f, 1.0f}) // each faces the traffic from the other side
        Add({kit.walkLight, crossing + right * (side * (street.Half() + 0.5f)), HeadingOf(right * -side), nullptr,
             Vector3(1), junction, node.WalkSignal(arm)});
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

#include "city/city_map.h"
#include "city/furnisher.h"
#include "engine/core/log.h"
#include "engine/render/model_shape.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace city;

// The city that the game ships.
class TownTest : public testing::Test
{
protected:
    engine::log::Follower log;
    const std::unique_ptr<CityMap> map = CityMap::Read(engine::resources::AssetFolder() / "resources/City/Town.city");
    const RoadGraph& roads = map->roads;

    std::set<int> Reached(int from, std::vector<int> Lane::*way) const
    {
        std::set<int> known{from};
        std::vector<int> open{from};
        while (!open.empty())
        {
            const Lane& lane = roads.lanes[open.back()];
            open.pop_back();
            std::vector<int> around = lane.*way;
            for (int beside : {lane.left, lane.right})
                if (beside != None) around.push_back(beside);
            for (int next : around)
                if (known.insert(next).second) open.push_back(next);
        }
        return known;
    }
};

TEST_F(TownTest, LeadsFromEverywhereToEverywhere)
{
    EXPECT_TRUE(log.Take().empty()) << "its plan has mistakes";
    const int first = roads.NearestLane({10, 0, -100}).lane;
    const std::set<int> there = Reached(first, &Lane::next), back = Reached(first, &Lane::before);
    for (int i = 0; i < std::ssize(roads.lanes); ++i)
    {
        const Lane& lane = roads.lanes[i];
        if (lane.isTram) continue;
        const Vector3 at = lane.line.At(lane.line.Length() / 2);
        const std::string place = fmt::format("{} at {:.0f},{:.0f}", roads.streets[lane.street], at.x, at.z);
        EXPECT_TRUE(there.contains(i)) << "no way to " << place;
        EXPECT_TRUE(back.contains(i)) << "no way out of " << place;
    }
}

TEST_F(TownTest, LanesKeepOnTheStreetAndClearOfWhatStandsThere)
{
    for (const Lane& lane : roads.lanes)
        for (size_t i = 0; i + 1 < lane.line.Points().size(); ++i)
        {
            const Vector3 from = lane.line.Points()[i], to = lane.line.Points()[i + 1];
            const float slope = std::abs(to.y - from.y) / glm::distance(from, to);
            EXPECT_LT(slope, 0.16f) << "too steep at " << from.x << "," << from.z;
            const bool isOnGround = map->terrain.RiverDepthAt(Flat(from)) < 0.3f &&
                                    std::abs(from.y - map->terrain.HeightAt(Flat(from))) < 4;
            EXPECT_TRUE(!isOnGround || map->ground.IsStreet(Flat(from))) << from.x << "," << from.z;
        }
    for (const Bay& bay : roads.bays)
        EXPECT_GT(roads.lanes[bay.lane].line.NearestTo(bay.position).apart, 3) << "a parked car would stand in the way";
}

// Neither of cars nor of trams: benches, trees, lamps. And no light where people walk past it.
TEST_F(TownTest, NothingStandsInALane)
{
    constexpr float Room = 1.6f, Height = 4; // metres to each side of the middle; of a tunnel
    constexpr float OnFoot = 0.92f;          // metres from the middle of a pavement
    Furnisher furnisher(*map, *engine::resources::Load<CityKit>("City/Kit"));
    furnisher.Furnish();
    EXPECT_GT(furnisher.things.size(), 1000u);
    for (const Thing& thing : furnisher.things)
    {
        const std::string name = thing.what ? thing.what->name : "Foundation";
        if (name == "Tram" || name == "BridgeLeaves") continue; // at its last stop; opens for ships
        for (const Bay& bay : roads.bays)
            if (name == "Sign" || name == "StreetLamp")
                EXPECT_GT(glm::distance(bay.position, thing.position), 1) << name << " in a parked car";
        for (const Lane& lane : roads.lanes)
            if (const auto at = lane.line.NearestTo(thing.position);
                at.apart < Room && thing.position.y - lane.line.At(at.distance).y < Height)
                ADD_FAILURE() << name << " at " << thing.position.x << "," << thing.position.z << " in "
                              << roads.streets[lane.street];
        for (const Footway& way : roads.footways)
            if (thing.signal != None && way.crossing == None)
                EXPECT_GT(way.line.NearestTo(thing.position).apart, OnFoot)
                    << name << " at " << thing.position.x << "," << thing.position.z;
    }
}

// Its post would cover the number of a speed limit, or the lights.
TEST_F(TownTest, NoLampStandsInASignOrCrosswalk)
{
    Furnisher furnisher(*map, *engine::resources::Load<CityKit>("City/Kit"));
    furnisher.Furnish();
    std::vector<Vector3> lamps;
    for (const Thing& thing : furnisher.things)
        if (thing.what && thing.what->name == "StreetLamp") lamps.push_back(thing.position);
    for (const Thing& thing : furnisher.things)
        if (thing.what && (thing.what->name == "Sign" || thing.signal != None))
            for (const Vector3& lamp : lamps)
                EXPECT_GT(glm::distance(lamp, thing.position), 0.5f) << lamp.x << "," << lamp.z;
    for (const Crossing& crossing : roads.crossings)
        for (const Vector3& lamp : lamps)
            if (const auto at = crossing.line.NearestTo(lamp); crossing.junction == None && at.apart < 5)
                EXPECT_GT(std::abs(at.right), 2) << lamp.x << "," << lamp.z << ": where people cross";
}

// Whoever turns into a short piece of street reads it behind the next junction.
TEST_F(TownTest, ASignTellsOfEachNewLimit)
{
    constexpr float Soon = 70, Beside = 14; // metres
    Furnisher furnisher(*map, *engine::resources::Load<CityKit>("City/Kit"));
    furnisher.Furnish();
    std::vector<const Thing*> signs;
    for (const Thing& thing : furnisher.things)
        if (thing.part && std::string_view(thing.part).starts_with("Speed")) signs.push_back(&thing);
    for (int i = 0; i < std::ssize(roads.lanes); ++i)
    {
        const Lane& lane = roads.lanes[i];
        if (lane.isTram || lane.junction != None || map->network.streets[lane.street].IsClosed()) continue;
        const bool isNew = std::ranges::any_of(lane.before, [&](int way) {
            return roads.lanes[roads.lanes[way].before[0]].speedLimit != lane.speedLimit;
        });
        const std::string sign = fmt::format("Speed{}", lane.speedLimit);
        bool isTold = !isNew;
        for (float along = 0; along < Soon && !isTold; along += 2)
        {
            const LanePlace there = roads.Ahead({i, 0}, along);
            isTold = roads.lanes[there.lane].speedLimit != lane.speedLimit ||
                     std::ranges::any_of(signs, [&](const Thing* each) {
                         return each->part == sign && glm::distance(each->position, roads.PositionOf(there)) < Beside &&
                                glm::dot(engine::AngleAxis(each->angle, engine::Up) * engine::Forward,
                                         roads.WayOf(there)) < -0.7f;
                     });
        }
        EXPECT_TRUE(isTold) << roads.streets[lane.street] << ", at " << lane.line.At(0).x << "," << lane.line.At(0).z;
    }
}

// Its front wheels keep to the middle of the lane, and its rear ones cut the corner.
TEST_F(TownTest, ALongBusTurnsOffWithoutTouchingAPost)
{
    constexpr float Axles = 6, Length = 10.2f, Half = 1.21f, Behind = 25, Step = 0.25f; // metres
    Furnisher furnisher(*map, *engine::resources::Load<CityKit>("City/Kit"));
    furnisher.Furnish();
    std::vector<Vector3> posts; // of lamps, lights and signs
    for (const Thing& thing : furnisher.things)
        if (thing.what && (thing.what->name == "StreetLamp" || thing.what->name == "Sign" || thing.signal != None))
            posts.push_back(thing.position);
    ASSERT_GT(posts.size(), 100u);
    for (const Lane& way : roads.lanes)
    {
        if (way.junction == None || way.isTram || way.next.empty()) continue;
        const Curve &before = roads.lanes[way.before[0]].line, &out = roads.lanes[way.next[0]].line;
        Vector3 rear = before.At(before.Length() - Axles);
        for (float at = 0; at < way.line.Length() + std::min(Behind, out.Length()); at += Step)
        {
            const Vector3 front = at < way.line.Length() ? way.line.At(at) : out.At(at - way.line.Length());
            const Vector3 ahead = Normalized(front - rear);
            rear = front - ahead * Axles;
            for (const Vector3& post : posts)
            {
                const Vector3 to = post - (front + rear) / 2.0f;
                if (std::abs(glm::dot(to, ahead)) < Length / 2 && std::abs(glm::dot(to, RightOf(ahead))) < Half &&
                    std::abs(to.y) < 3)
                {
                    ADD_FAILURE() << roads.streets[way.street] << ", at " << post.x << "," << post.z;
                    at = way.line.Length() + Behind;
                    break;
                }
            }
        }
    }
}

// Seen from above, something lies everywhere: streets, pavements and lawns meet.
TEST_F(TownTest, HasNoHolesInItsGround)
{
    constexpr float Cell = 0.25f, Half = Ground::Half - 5; // metres
    constexpr int Side = static_cast<int>(2 * Half / Cell);
    std::vector<bool> isCovered(static_cast<size_t>(Side) * Side);
    const auto cellOf = [](float metres) { return std::clamp((metres + Half) / Cell - 0.5f, -1.0f, Side + 0.0f); };
    for (const auto* tiles : {&map->groundTiles, &map->streetTiles})
        for (const auto& tile : *tiles)
        {
            const engine::ModelShape& shape = tile->ShapeOf("");
            for (size_t i = 0; i + 2 < shape.indices.size(); i += 3)
            {
                const auto corner = [&](size_t k) { return Flat(shape.vertices[shape.indices[i + k]].position); };
                const Vector2 a = corner(0), b = corner(1), c = corner(2);
                const auto side = [](Vector2 from, Vector2 to, Vector2 point) {
                    return (to.y - from.y) * (point.x - from.x) - (to.x - from.x) * (point.y - from.y);
                };
                if (side(a, b, c) <= 0) continue; // seen from below
                const Vector2 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
                for (int x = static_cast<int>(std::ceil(cellOf(low.x))); x <= cellOf(high.x) && x < Side; ++x)
                    for (int z = static_cast<int>(std::ceil(cellOf(low.y))); z <= cellOf(high.y) && z < Side; ++z)
                    {
                        const Vector2 point = (Vector2(x, z) + 0.5f) * Cell - Half;
                        constexpr float Seam = -0.002f;
                        if (x >= 0 && z >= 0 && side(a, b, point) >= Seam && side(b, c, point) >= Seam &&
                            side(c, a, point) >= Seam)
                            isCovered[static_cast<size_t>(x) * Side + z] = true;
                    }
            }
        }
    // Half a metre wide: thinner ones are hardly seen.
    for (size_t i = 0; i + Side + 1 < isCovered.size(); ++i)
        if (!isCovered[i] && !isCovered[i + 1] && !isCovered[i + Side] && !isCovered[i + Side + 1])
            ADD_FAILURE() << "at " << (static_cast<float>(i / Side) + 1) * Cell - Half << ","
                          << (static_cast<float>(i % Side) + 1) * Cell - Half;
}

// On a steep bank one would see the sky between a whole one and one that was looked at in quarters.
TEST_F(TownTest, SquaresOfItsGroundMeetWithoutASlit)
{
    constexpr float Side = LawnPatch::Side, Exact = 0.001f, Slit = 0.05f; // metres
    using Edge = std::pair<Vector2, Vector2>; // how far along its line, and how high, at both ends
    std::map<std::tuple<bool, long, long>, std::vector<Edge>> squares;
    for (const auto& tile : map->groundTiles)
    {
        const engine::ModelShape& shape = tile->ShapeOf("");
        for (size_t i = 0; i < shape.indices.size(); ++i)
        {
            const Vector3 from = shape.vertices[shape.indices[i]].position;
            const Vector3 to = shape.vertices[shape.indices[i % 3 == 2 ? i - 2 : i + 1]].position;
            for (const auto& [isAlongX, line, until, a, b] :
                 {std::tuple(false, from.x, to.x, from.z, to.z), {true, from.z, to.z, from.x, to.x}})
                if (std::abs(line - until) < Exact && std::abs(std::remainder(line, Side)) < Exact)
                    squares[{isAlongX, std::lround(line / Side), std::lround((a + b) / 2 / Side - 0.5f)}].push_back(
                        {{a, from.y}, {b, to.y}});
        }
    }
    EXPECT_GT(squares.size(), 10000u);
    for (const auto& [place, edges] : squares)
        for (const auto& [from, to] : edges)
            for (const Edge& other : edges)
                if (const float share = (other.first.x - from.x) / (to.x - from.x);
                    std::abs(to.x - from.x) > Side - Exact && share > 0 && share < 1)
                    EXPECT_NEAR(other.first.y, std::lerp(from.y, to.y, share), Slit)
                        << (std::get<0>(place) ? "z " : "x ") << std::get<1>(place) * Side << ", " << other.first.x;
}

// What lies in one plane with them flickers over them.
TEST_F(TownTest, NothingCoversTheLinesOfAStreet)
{
    constexpr float Cell = 4, Same = 0.0007f; // metres
    struct Triangle
    {
        Vector3 a, b, c;
        bool isWhite;
    };
    std::map<std::pair<int, int>, std::vector<Triangle>> cells;
    std::vector<Triangle> lines;
    const auto cellOf = [](float metres) { return static_cast<int>(std::floor(metres / Cell)); };
    for (const auto& tile : map->streetTiles)
        for (const engine::Mesh& mesh : tile->parts[0].meshes)
            for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
            {
                const auto corner = [&](size_t k) { return mesh.vertices[mesh.indices[i + k]]; };
                const Triangle one{corner(0).position, corner(1).position, corner(2).position,
                                   corner(0).color == paints::White.color};
                const Vector3 up = glm::cross(one.b - one.a, one.c - one.a);
                if (up.y < 0.9f * glm::length(up)) continue;
                if (one.isWhite) lines.push_back(one);
                const Vector3 low = glm::min(one.a, glm::min(one.b, one.c)),
                              high = glm::max(one.a, glm::max(one.b, one.c));
                for (int x = cellOf(low.x); x <= cellOf(high.x); ++x)
                    for (int z = cellOf(low.z); z <= cellOf(high.z); ++z) cells[{x, z}].push_back(one);
            }
    EXPECT_GT(lines.size(), 1000u);
    for (const Triangle& line : lines)
    {
        const Vector3 middle = (line.a + line.b + line.c) / 3.0f;
        for (const Triangle& other : cells[{cellOf(middle.x), cellOf(middle.z)}])
        {
            const auto side = [&](Vector3 from, Vector3 to) { return glm::cross(to - from, middle - from).y; };
            const Vector3 up = engine::Normalized(glm::cross(other.b - other.a, other.c - other.a));
            if (!other.isWhite &&
                std::min({side(other.a, other.b), side(other.b, other.c), side(other.c, other.a)}) > 0)
                EXPECT_GT(std::abs(glm::dot(middle - other.a, up)), Same) << "at " << middle.x << "," << middle.z;
        }
    }
}

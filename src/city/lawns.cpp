#include "city/lawns.h"

#include "city/city_map.h"
#include "city/street_meshes.h"
#include "engine/render/mesh_renderer.h"

#include <map>
#include <random>

namespace city
{

namespace
{
using engine::Color;
using engine::Model;

constexpr float VergeLength = 5; // metres

// Draws a square of lawn, one metre along each side, that its places stretch.
class Gardener
{
public:
    Gardener(Vector2 size, unsigned seed) : size(size), chance(seed) {}

    void Tuft()
    {
        const Vector3 middle = Somewhere();
        const Color leaf = Mixed(paints::Rgb(0x7fa74c), paints::Rgb(0xaed07a));
        for (int blade = 0; blade < 7; ++blade)
        {
            const float angle = Float(0, 2 * glm::pi<float>()), lean = Float(0.02f, 0.13f);
            const Vector3 way(std::cos(angle), 0, std::sin(angle)), aside(-way.z * 0.035f, 0, way.x * 0.035f);
            const Vector3 foot = middle + way * 0.04f;
            Triangle(foot - aside, foot + aside, foot + way * lean + engine::Up * Float(0.09f, 0.24f), leaf);
        }
    }
    // Two triangles across each other are a star of six petals.
    void Flower(Color petals)
    {
        const Vector3 foot = Somewhere(), top = foot + engine::Up * Float(0.14f, 0.25f);
        const float turn = Float(0, 2), wide = Float(0.06f, 0.09f);
        auto tip = [&](int petal) {
            const float angle = turn + static_cast<float>(petal) * glm::pi<float>() / 3;
            return top + Vector3(std::cos(angle) * wide, 0.02f, std::sin(angle) * wide);
        };
        Triangle(tip(0), tip(2), tip(4), petals);
        Triangle(tip(1), tip(3), tip(5), petals);
        Triangle(foot - engine::Right * 0.01f, foot + engine::Right * 0.01f, top, paints::Rgb(0x6f9a3c));
    }
    // A row of a field, as long as the square and open below; its top goes up and down.
    void Row(float middle, float height, float half, Color foot, Color top)
    {
        constexpr int Parts = 2;
        Vector3 last;
        for (int i = 0; i <= Parts; ++i)
        {
            const float end = i % Parts == 0 ? 0.5f : Float(0, 1); // neighbours meet
            const Vector3 next(middle, height * (0.85f + 0.3f * end), size.y * i / Parts);
            if (i > 0)
                for (const float side : {-half, half})
                {
                    const Vector3 a(middle + side, 0, last.z), b(middle + side, 0, next.z);
                    Slope(a, b, last, next, foot, top);
                }
            last = next;
        }
    }
    std::unique_ptr<Model> Finish()
    {
        auto model = std::make_unique<Model>();
        auto material = std::make_unique<engine::Material>();
        material->roughness = 1;
        model->materials.push_back(model->Keep(std::move(material)));
        model->parts.emplace_back().meshes.push_back(std::move(mesh));
        model->Changed();
        return model;
    }

private:
    float Float(float low, float high) { return std::uniform_real_distribution<float>(low, high)(chance); }
    Color Mixed(Color a, Color b) { return engine::Lerp(a, b, Float(0, 1)); }
    Vector3 Somewhere() { return {Float(0, size.x), 0, Float(0, size.y)}; }
    // In the light of the lawn below it.
    void Triangle(Vector3 a, Vector3 b, Vector3 c, Color color)
    {
        for (const Vector3& corner : {a, b, c, a, c, b}) // both sides
        {
            mesh.indices.push_back(static_cast<uint32_t>(mesh.vertices.size()));
            mesh.vertices.push_back({corner / Vector3(size.x, 1, size.y), engine::Up, {}, color});
        }
    }

    // Two feet, and what stands above them.
    void Slope(Vector3 a, Vector3 b, Vector3 aTop, Vector3 bTop, Color foot, Color top)
    {
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (const auto& [corner, color] : {std::pair(a, foot), {b, foot}, {aTop, top}, {bTop, top}})
            mesh.vertices.push_back({corner / Vector3(size.x, 1, size.y), engine::Up, {}, color});
        const bool isRight = a.x > aTop.x;
        for (const uint32_t corner : {0u, 2u, 1u, 1u, 2u, 3u}) mesh.indices.push_back(first + corner);
        if (isRight) std::ranges::reverse(mesh.indices.end() - 6, mesh.indices.end());
    }

    Vector2 size;
    std::minstd_rand chance;
    engine::Mesh mesh;
};

std::unique_ptr<Model> MakeGrass(Vector2 size, int tufts, unsigned seed)
{
    Gardener gardener(size, seed);
    for (int i = 0; i < tufts; ++i) gardener.Tuft();
    return gardener.Finish();
}

std::unique_ptr<Model> MakeFlowers(Vector2 size)
{
    constexpr Color Petals[] = {paints::Rgb(0xffffff), paints::Rgb(0xffd940), paints::Rgb(0xffffff),
                                paints::Rgb(0xf28ab2), paints::Rgb(0xa88be0)};
    Gardener gardener(size, 5);
    for (int i = 0; i < 30; ++i) gardener.Flower(Petals[i % std::size(Petals)]);
    return gardener.Finish();
}

std::unique_ptr<Model> MakeRows(float height, Color foot, Color top)
{
    constexpr int Rows = 4; // as the picture on the ground has them
    constexpr float Apart = LawnPatch::Side / Rows;
    Gardener gardener(Vector2(LawnPatch::Side), 6);
    for (int i = 0; i < Rows; ++i) gardener.Row((i + 0.5f) * Apart, height, Apart * 0.42f, foot, top);
    return gardener.Finish();
}

// Its unit square becomes the one between these corners.
Matrix4 Stretched(Vector3 origin, Vector3 x, Vector3 z)
{
    return {Vector4(x - origin, 0), Vector4(engine::Up, 0), Vector4(z - origin, 0), Vector4(origin, 1)};
}

using Plants = std::function<void(LawnTile::Kind kind, const Matrix4& place)>;

void PlanPatches(const CityMap& map, const Plants& add)
{
    std::minstd_rand chance{11};
    for (const LawnPatch& patch : map.lawns)
    {
        const auto& corners = patch.corners;
        if (patch.surface != Surface::Grass)
        {
            add(patch.surface == Surface::Wheat ? LawnTile::Wheat : LawnTile::Crops,
                Stretched(corners[0], corners[3], corners[1]));
            continue;
        }
        // Turned by quarters, so that neighbours differ.
        const unsigned turn = chance() % 4;
        const Matrix4 place = Stretched(corners[turn], corners[(turn + 1) % 4], corners[(turn + 3) % 4]);
        add(LawnTile::Grass, place);
        if (chance() % 3 == 0) add(LawnTile::Flowers, place);
    }
}

// No parking bay, crosswalk or path takes up that length of the roadside.
bool IsVergeFree(const CityMap& map, const StreetPiece& piece, float side, float at, Vector3 kerb)
{
    const float end = at + VergeLength;
    if (piece.SpanAt(at) || piece.SpanAt(end)) return false;
    return std::ranges::none_of(
               piece.bays,
               [&](const BayRow& row) { return row.side == side && row.Begin() < end && row.End() > at; }) &&
           std::ranges::none_of(map.network.WaysOverGreen(piece),
                                [&](Vector2 way) { return way.x < end && way.y > at; }) &&
           std::ranges::none_of(map.plan.paths, [&](const Path& path) {
               return Flattened(path.points).NearestTo(kerb).apart < (path.width + VergeLength) / 2;
           });
}

void PlanVerge(const CityMap& map, const StreetPiece& piece, const Plants& add)
{
    constexpr float Kerb = 0.35f, Narrowest = 0.8f; // metres
    const Street& street = map.network.StreetOf(piece);
    if (!street.HasKerbs() || street.verge < Narrowest) return;
    const float inner = street.Half() + Kerb, outer = street.Half() + street.verge - 0.05f;
    for (const float side : {-1.0f, 1.0f})
        for (float at = 0, end = VergeLength; end < piece.line.Length(); at = end, end += VergeLength)
        {
            auto point = [&](float along, float right) {
                return piece.line.At(along) + RightOf(piece.line.WayAt(along)) * (side * right);
            };
            if (!IsVergeFree(map, piece, side, at, point((at + end) / 2, street.Half()))) continue;
            const Vector3 up = engine::Up * KerbHeight;
            add(LawnTile::Verge, Stretched(point(at, inner) + up, point(at, outer) + up, point(end, inner) + up));
        }
}
}

std::vector<LawnTile> PlanLawns(const CityMap& map)
{
    std::map<std::tuple<long, long, LawnTile::Kind>, std::vector<Matrix4>> tiles;
    const Plants add = [&](LawnTile::Kind kind, const Matrix4& place) {
        constexpr float Tile = 50; // metres
        tiles[{std::lround(place[3].x / Tile), std::lround(place[3].z / Tile), kind}].push_back(place);
    };
    PlanPatches(map, add);
    for (const StreetPiece& piece : map.network.pieces) PlanVerge(map, piece, add);
    std::vector<LawnTile> planned;
    for (auto& [tile, places] : tiles) planned.push_back({std::get<2>(tile), std::move(places)});
    return planned;
}

void Lawns::Plant(const CityMap& map, engine::Object& parent)
{
    models[LawnTile::Grass] = MakeGrass(Vector2(LawnPatch::Side), 34, 3);
    models[LawnTile::Flowers] = MakeFlowers(Vector2(LawnPatch::Side));
    models[LawnTile::Verge] = MakeGrass({1.2f, VergeLength}, 11, 4);
    models[LawnTile::Crops] = MakeRows(0.45f, paints::Rgb(0x5d8140), paints::Rgb(0x9cc268));
    models[LawnTile::Wheat] = MakeRows(0.8f, paints::Rgb(0xb8944e), paints::Rgb(0xf0d88c));
    for (const LawnTile& tile : map.lawnTiles)
    {
        auto& renderer = CreateObject("Lawn", &parent).Add<engine::MeshRenderer>();
        renderer.model = models[tile.kind].get();
        renderer.castsShadow = false;
        constexpr float Blade = 0.3f, Row = 0.75f; // metres: rows are seen from further away
        renderer.ShowAt(tile.places, tile.kind == LawnTile::Crops || tile.kind == LawnTile::Wheat ? Row : Blade);
    }
}

}

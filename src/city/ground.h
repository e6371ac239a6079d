// What lies between the streets: lawns, squares, river banks. It meets the pavements at their height and rises from there to
// the hills.
#pragma once

#include "city/grid.h"
#include "city/mesh_tiles.h"
#include "city/street_network.h"

#include <array>
#include <optional>

namespace city
{

// A square of lawn or field that no street touches.
struct LawnPatch
{
    static constexpr float Side = 5; // metres
    std::array<Vector3, 4> corners;  // following the clock
    Surface surface = Surface::Grass;
};

class Ground
{
public:
    Ground(const StreetNetwork& network, Terrain terrain);

    float HeightAt(Vector2 point) const;
    // Whether a street or its pavement lies there.
    bool IsStreet(Vector2 point) const;

    static constexpr float Half = 700; // metres from the middle of the world to where it ends
    // With the rivers. Tells the lawns near the streets, and the fields.
    std::vector<LawnPatch> Build(const Plan& plan, MeshTiles& meshes) const;

private:
    struct Edge // of a pavement
    {
        Vector3 from, to;
    };
    struct Portal // of a tunnel
    {
        Vector3 position, way; // into the hill
    };
    struct Triangle
    {
        Vector2 a, b, c;
    };
    void AddEdge(Vector3 from, Vector3 to);
    void AddTriangle(Vector2 a, Vector2 b, Vector2 c);
    void AddPiece(const StreetNetwork& network, const StreetPiece& piece);
    void AddStrip(const StreetNetwork& network, const StreetPiece& piece, float from, float to, bool withEdges,
                  float wider = 0);
    void AddNode(const StreetNetwork& network, const Node& node);
    // What it covers, where that is the whole square.
    std::optional<LawnPatch> BuildCell(Vector2 corner, float size, const Paint& paint, MeshTiles& meshes) const;
    float HeightInGrid(Vector2 point) const;
    Vector3 NormalAt(Vector3 point) const;
    void BuildRivers(MeshTiles& meshes) const;
    // Where it lies: in pieces, since it ends at each street that it crosses.
    std::vector<Curve> BuildPath(const Path& path, MeshTiles& meshes) const;

    Terrain terrain;
    std::vector<Portal> portals;
    Grid<Edge> edges;
    Grid<Triangle> streets;
    Grid<Vector2> turns; // where pavements lead round one
};

}

// What lies between the streets: lawns, squares, river banks. It meets the pavements at their height and rises from there to
// the hills.
#pragma once

#include "city/mesh_tiles.h"
#include "city/street_network.h"

namespace city
{

class Ground
{
public:
    Ground(const StreetNetwork& network, Terrain terrain);

    float HeightAt(Vector2 point) const;
    // Whether a street or its pavement lies there.
    bool IsStreet(Vector2 point) const;
    const Terrain& Natural() const { return terrain; }

    // A square around the middle of the world, `half` metres to each side, and the rivers.
    void Build(const std::vector<Area>& areas, float half, MeshTiles& meshes) const;

private:
    struct Edge // of a pavement
    {
        Vector3 from, to;
    };
    struct Triangle
    {
        Vector2 a, b, c;
    };
    template <class T>
    using Cells = std::map<std::pair<int, int>, std::vector<T>>;

    void AddEdge(Vector3 from, Vector3 to);
    void AddTriangle(Vector2 a, Vector2 b, Vector2 c);
    void AddPiece(const StreetNetwork& network, const StreetPiece& piece);
    void AddNode(const StreetNetwork& network, const Node& node);
    void BuildCell(Vector2 corner, const Paint& paint, MeshTiles& meshes) const;
    void BuildRivers(MeshTiles& meshes) const;

    Terrain terrain;
    Cells<Edge> edges;
    Cells<Triangle> streets;
};

}

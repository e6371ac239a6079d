// Collects the surfaces of the city in square tiles: a model for each, so that what is far or out of sight is not drawn.
#pragma once

#include "city/curve.h"
#include "engine/render/model.h"

#include <map>
#include <memory>

namespace city
{

// The materials of Models/Roads, water, and what rain doesn't reach.
enum class Stuff { Asphalt, Matte, Paving, Grass, Field, Water, DryAsphalt, DryPaving };
inline constexpr int StuffCount = 8;

struct Paint
{
    Stuff stuff;
    engine::Color color;
};

namespace paints // as tools/models/palette.py has them
{
constexpr engine::Color Rgb(unsigned hex)
{
    return {static_cast<float>(hex >> 16) / 255, static_cast<float>(hex >> 8 & 255) / 255,
            static_cast<float>(hex & 255) / 255, 1};
}
inline constexpr Paint Asphalt{Stuff::Asphalt, Rgb(0x767479)}, AsphaltDark{Stuff::Asphalt, Rgb(0x636267)},
    AsphaltPatch{Stuff::Asphalt, Rgb(0x6a686e)}, AsphaltWorn{Stuff::Asphalt, Rgb(0x717074)},
    Cover{Stuff::Asphalt, Rgb(0x8d8c90)}, White{Stuff::Asphalt, Rgb(0xfbf8f0)}, Yellow{Stuff::Asphalt, Rgb(0xfbc23c)},
    Kerb{Stuff::Paving, Rgb(0xd3ccbd)}, Paving{Stuff::Paving, Rgb(0xe6dac4)}, PavingDark{Stuff::Paving, Rgb(0xcdbfa6)},
    Grass{Stuff::Grass, Rgb(0x96b867)}, Bank{Stuff::Grass, Rgb(0x86a55e)}, Crops{Stuff::Field, Rgb(0x86aa58)},
    Wheat{Stuff::Field, Rgb(0xe3c67a)}, Earth{Stuff::Matte, Rgb(0xb08d68)}, Concrete{Stuff::Matte, Rgb(0xb9b7b1)},
    Steel{Stuff::Matte, Rgb(0x9aa1a8)}, Iron{Stuff::Matte, Rgb(0x6b6f76)}, Rail{Stuff::Matte, Rgb(0xdc4136)},
    Water{Stuff::Water, Rgb(0x5fb2c9)};
}

class MeshTiles
{
public:
    explicit MeshTiles(float size) : size(size) {}

    // Its corners follow the clock, seen from its outside. A round form gives each of them a normal.
    void Face(std::initializer_list<Vector3> corners, const Paint& paint, std::initializer_list<Vector3> normals = {});
    // A point in the cross-section of a line: metres to its right, and up.
    struct Rim
    {
        float right, up;
    };
    // What lies between two such points along the line. Its outside is to the left of the way from a to b.
    void Sweep(const Curve& line, float from, float to, Rim a, Rim b, const Paint& paint);
    // The same, changing evenly into other points at its end.
    void Sweep(const Curve& line, float from, float to, Rim a, Rim b, Rim aEnd, Rim bEnd, const Paint& paint);
    void Box(Vector3 middle, Vector3 ahead, Vector3 size, const Paint& paint);

    // One for each tile, with its shapes for the distance; `merge`: what is flat becomes a few large triangles. Their
    // materials are still to be set.
    std::vector<std::unique_ptr<engine::Model>> Finish(bool merge);

private:
    struct Tile
    {
        engine::Mesh meshes[StuffCount];
    };
    float size;
    std::map<std::pair<int, int>, Tile> tiles;
};

}

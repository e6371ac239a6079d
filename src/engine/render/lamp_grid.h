// Tiled lighting: the lamps around a camera, sorted into square cells of the ground. A surface asks only for those of
// its cell.
#pragma once

#include "engine/core/math.h"
#include "engine/render/gl/handle.h"

#include <vector>

namespace engine
{

class LampGrid
{
public:
    static constexpr int Side = 64;      // cells
    static constexpr float CellSize = 8; // metres
    static constexpr int Most = 1024;    // lamps

    // The brightest lamps win where a cell has too many.
    void Update(Vector3 eye, Vector3 forward, bool night, int mostInACell);
    void Bind(int lampUnit, int cellUnit) const;

    Vector4 Layout() const; // for the shaders; all 0 without lamps

private:
    struct Lamp
    {
        Vector3 place;
        float range;
        Vector4 light, cone;
    };
    void Collect(Vector3 center, bool night);
    static float BrightnessOf(const Lamp& lamp, Vector2 low); // low: the cell's corner
    void Send(std::vector<uint32_t> cells);

    std::vector<Lamp> lamps;
    std::vector<std::vector<std::pair<float, uint32_t>>> lists; // the lamps of each cell, with their brightness there
    Vector2 corner{0};
    gl::Buffer lampData, cellData;
    gl::TextureName lampTexture, cellTexture;
};

}

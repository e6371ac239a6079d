// Triangles with a picture that stand in the world, for one camera: particles, lines, text. Each patch is
// sorted by its distance among the other transparent things.
#pragma once

#include "engine/core/math.h"
#include "engine/render/gl/program.h"
#include "engine/render/texture.h"

#include <vector>

namespace engine
{

struct PatchVertex
{
    Vector3 position;
    Vector2 uv;
    uint32_t color; // red in the lowest byte
};

struct PatchLook
{
    const Texture* texture = nullptr;
    bool lit = false;    // takes the light that is there, instead of showing its own colour
    bool shines = false; // adds its light to what lies behind
    float brightness = 1;
    float lift = 0; // metres towards the camera
    int order = 0;  // higher ones lie on top, whatever their distance
};

class Patches
{
public:
    Patches();

    void Clear();
    // What follows belongs to this patch.
    void Begin(float distance, PatchLook look);
    void AddTriangles(const std::vector<PatchVertex>& corners, const std::vector<uint32_t>& corner);
    // Around the corners.
    void AddQuad(const PatchVertex& a, const PatchVertex& b, const PatchVertex& c, const PatchVertex& d);
    void Send();

    int Count() const { return static_cast<int>(patches.size()); }
    float Distance(int patch) const { return patches[patch].distance; }
    int Order(int patch) const { return patches[patch].look.order; }
    void Draw(int patch) const;

private:
    struct Patch
    {
        float distance;
        PatchLook look;
        uint32_t firstIndex, indexCount;
    };
    std::vector<Patch> patches;
    std::vector<PatchVertex> vertices;
    std::vector<uint32_t> indices;
    gl::Program program;
    gl::VertexArray layout;
    gl::Buffer vertexData, indexData;
};

uint32_t PackColor(Color color);

}

// Billboards: triangles with a picture that stand in the world, made for one camera. Particles, lines, text, the
// shine of lamps. Each is sorted by its distance among the other transparent things.
#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/gl/program.h"

#include <vector>

namespace engine
{

struct BillboardVertex
{
    Vector3 position;
    Vector2 uv;
    uint32_t color; // as PackColor makes it
};

struct BillboardLook
{
    const Texture* texture = nullptr;
    bool lit = false;      // takes the light that is there, instead of showing its own colour
    bool additive = false; // additive blending: its light is added to what lies behind
    float brightness = 1;
    float lift = 0; // metres towards the camera
    int order = 0;  // higher ones lie on top, whatever their distance
};

class Billboards
{
public:
    Billboards();

    void Clear();
    // What follows belongs to this billboard.
    void Begin(float distance, BillboardLook look);
    void AddTriangles(const std::vector<BillboardVertex>& corners, const std::vector<uint32_t>& corner);
    // Around the corners.
    void AddQuad(const BillboardVertex& a, const BillboardVertex& b, const BillboardVertex& c,
                 const BillboardVertex& d);
    void Send();

    int Count() const { return static_cast<int>(billboards.size()); }
    float Distance(int billboard) const { return billboards[billboard].distance; }
    int Order(int billboard) const { return billboards[billboard].look.order; }
    void Draw(int billboard) const;

private:
    struct Billboard
    {
        float distance;
        BillboardLook look;
        uint32_t firstIndex, indexCount;
    };
    std::vector<Billboard> billboards;
    std::vector<BillboardVertex> vertices;
    std::vector<uint32_t> indices;
    gl::Program program;
    gl::VertexArray layout;
    gl::Buffer vertexData, indexData;
};

}

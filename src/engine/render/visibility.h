// Visibility by frustum culling: which renderers are in the view of a camera. Worked out on the processor, so that it holds without a screen
// too.
#pragma once

#include "engine/core/layers.h"
#include "engine/render/camera.h"
#include "engine/render/frustum.h"
#include "engine/render/mesh_renderer.h"

#include <array>

namespace engine
{

// A camera's view for the length of a frame.
class CameraView
{
public:
    explicit CameraView(const Camera& camera);

    const engine::Frustum& Frustum() const { return frustum; }
    bool Meets(const Bounds& box) const { return frustum.Meets(box); } // whatever its layer
    bool ShowsLayer(int layer) const { return mask.Has(layer); }
    bool ShowsLayerAt(int layer, const Bounds& box) const // near enough, whatever the direction
    {
        return ShowsLayer(layer) && (limits[layer] == Unlimited || DistanceTo(box) <= limits[layer]);
    }
    bool Sees(int layer, const Bounds& box) const { return ShowsLayerAt(layer, box) && Meets(box); }

    Vector3 Right() const { return {view[0][0], view[1][0], view[2][0]}; }
    Vector3 Up() const { return {view[0][1], view[1][1], view[2][1]}; }

    float DistanceTo(const Bounds& box) const // to its nearest point
    {
        return glm::length(glm::max(glm::abs(box.center - position) - box.extents, Vector3(0)));
    }
    // How large a pixel is one metre away, in metres, in a picture of this height. A flat view has it everywhere.
    float Pixel(float height) const { return 2 / (projection[1][1] * height); }
    bool IsFlat() const { return projection[3][3] == 1; }

    Vector3 position, forward;
    Matrix4 view, projection;

private:
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    engine::Frustum frustum;
    LayerMask mask;
    std::array<float, layers::Count> limits; // metres
};

class Visibility
{
public:
    // Raises OnVisible and OnInvisible where something has changed since the last call.
    static void Update();
    static bool IsInView(const MeshRenderer& renderer); // as of then
    static void SwitchedOff(MeshRenderer& renderer);
};

}

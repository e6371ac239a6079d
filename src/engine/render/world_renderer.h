// Forward rendering of what the cameras see: shadow maps, a depth prepass, opaque surfaces, sky, then what is transparent.
#pragma once

#include "engine/render/billboards.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/hdr_picture.h"
#include "engine/render/lamp_grid.h"
#include "engine/render/shadow_maps.h"
#include "engine/render/sky_pass.h"
#include "engine/render/surroundings.h"

#include <memory>
#include <vector>

namespace engine
{

// A list of the interface that stands in the world.
struct WorldList
{
    DrawList list;
    Matrix4 place;
    int layer, order;
};

class WorldRenderer
{
public:
    explicit WorldRenderer(const QualityTier& tier);

    // All cameras of one picture, from the lowest depth to the highest.
    void Draw(const std::vector<const Camera*>& cameras, const gl::Target& result, bool upsideDown,
              const std::vector<WorldList>& lists);
    // The share of the result's width and height in which the world is drawn, besides that of the quality.
    float sharpness = 1;
    // Frees what belongs to pictures that were not drawn in this frame.
    void EndFrame();

private:
    struct UsedPicture
    {
        std::unique_ptr<HdrPicture> picture;
        bool used;
    };

    HdrPicture& FindPicture(int width, int height);
    void DrawCamera(const Camera& camera, HdrPicture& picture, const std::vector<WorldList>& lists);
    void DrawWorld(const Camera& camera, const CameraView& view, const FrameData& frame, HdrPicture& picture,
                   bool showsSurroundings);
    FrameData DescribeFrame(const Camera& camera, const CameraView& view, const Atmosphere& air, Vector2 pixels) const;
    void CollectMeshes(const CameraView& view, float height);
    void DrawDepth(const Matrix4& viewProjection);
    void LookAround(const CameraView& view, FrameData frame);
    void Clear(const Camera& camera, const glm::ivec4& area) const;
    void CollectBillboards(const CameraView& view, bool night, const std::vector<WorldList>& lists);
    void DrawTransparent(int lamplight);
    void BindLight(const HdrPicture& picture, bool occlusion) const;

    const QualityTier& tier;
    HdrPrograms programs;
    SurfacePrograms surfaces;
    gl::Program depth, depthCutout;
    SkyPass sky;
    ShadowMaps shadows;
    LampGrid lamps;
    MeshBatches meshes;
    Surroundings surroundings;
    std::vector<const CullingEntry*> standing; // those in view that stand on the ground
    Billboards billboards;
    gl::Buffer frameBuffer;
    std::vector<UsedPicture> pictures;
};

}

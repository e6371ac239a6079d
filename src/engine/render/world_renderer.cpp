/*
 * Draws the world as one or more cameras see it into a picture of linear light, and tone maps that
 * into the target. For each camera it prepares shadows, lamps and frame data, collects meshes and
 * billboards, and draws what is opaque, then the sky, then what is transparent from far to near.
 * The lists of meshes and billboards are shared by all cameras and filled anew for each, so
 * collecting and drawing must not be mixed between cameras. EndFrame belongs after the last Draw
 * of a frame, as it gives the pictures free again.
 */
#include "engine/render/world_renderer.h"

#include "engine/core/time.h"
#include "engine/render/color_space.h"
#include "engine/render/contact_shadows.h"
#include "engine/render/culling_list.h"
#include "engine/render/effect.h"
#include "engine/render/gl/far_depths.h"
#include "engine/render/gl/gpu_texture.h"
#include "engine/render/lamp_glow.h"
#include "engine/render/light.h"
#include "engine/render/running.h"
#include "engine/render/shaders.h"

namespace engine
{

WorldRenderer::WorldRenderer(const QualityTier& tier)
    : tier(tier),
      programs(tier),
      surfaces(tier),
      depth("depth", {shaders::Frame, shaders::Instance, shaders::Depth}),
      depthCutout("depth of a cut-out", {shaders::Frame, shaders::Instance, shaders::Depth}, {"CUTOUT"})
{
    // The same units as for surfaces, so that a mesh's textures serve both kinds of program.
    depthCutout.SetUnits({{"picture", SurfacePrograms::PictureUnit}, {"looks", SurfacePrograms::LookUnit}});
}

// A picture is handed out once in a frame: two targets of the same size get two pictures. The
// reference holds while the list grows, since the list keeps pointers, but EndFrame may destroy
// the picture later on.
HdrPicture& WorldRenderer::FindPicture(int width, int height)
{
    for (UsedPicture& each : pictures)
        if (!each.used && each.picture->Fits(width, height))
        {
            each.used = true;
            return *each.picture;
        }
    pictures.push_back({std::make_unique<HdrPicture>(width, height, tier), true});
    return *pictures.back().picture;
}

void WorldRenderer::EndFrame()
{
    // Between the menu and a street stands a loading screen without a world.
    if (std::ranges::none_of(pictures, &UsedPicture::used)) return;
    // A size that nobody asked for in this frame is let go, so old window sizes don't pile up.
    std::erase_if(pictures, [](const UsedPicture& each) { return !each.used; });
    for (UsedPicture& each : pictures) each.used = false;
}

void WorldRenderer::Draw(const std::vector<const Camera*>& cameras, const gl::Target& result, bool upsideDown,
                         const std::vector<WorldList>& lists)
{
    // A target of 1920 x 1080 at a sharpness of 0.5 is drawn with 960 x 540 pixels; an empty one
    // still gets one pixel.
    const glm::ivec2 size(glm::max(glm::vec2(result.Width(), result.Height()) * sharpness, 1.0f));
    HdrPicture& picture = FindPicture(size.x, size.y);
    picture.Light().Draw();
    glClearColor(0, 0, 0, upsideDown ? 0 : 1);
    {
        const gl::FarDepths depths;
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    }
    for (const Camera* camera : cameras) DrawCamera(*camera, picture, lists);
    // There must be at least one camera, and the first alone decides whether the whole result is
    // mirrored.
    picture.ToneMap(programs, result, Atmosphere::Of(Daylight::Current()).night,
                    {.sideways = cameras.front()->mirrored, .upsideDown = upsideDown});
}

void WorldRenderer::Clear(const Camera& camera, const glm::ivec4& area) const
{
    // Clearing ignores the viewport; without the scissor it would wipe the views of other cameras
    // in the same picture.
    glEnable(GL_SCISSOR_TEST);
    glScissor(area.x, area.y, area.z, area.w);
    // Depth is cleared only while it may be written.
    glDepthMask(GL_TRUE);
    if (camera.clear == Camera::Clear::Color)
    {
        const Vector4 color = ToLight(camera.background);
        // Multiplied by its opacity: white at 0.5 is stored as 0.5 in all four parts.
        glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    // Under a sky only depth is cleared, as the sky itself fills the colour later.
    if (camera.clear != Camera::Clear::Nothing) glClear(GL_DEPTH_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

void WorldRenderer::DrawCamera(const Camera& camera, HdrPicture& picture, const std::vector<WorldList>& lists)
{
    const CameraView view(camera);
    const Atmosphere air = Atmosphere::Of(Daylight::Current());
    const bool isMap = camera.orthographic; // seen without haze and shadows, and nothing shines on it
    const bool hasShadows = !isMap && air.key.g > 0.001f;
    // Shadows and lamps come before DescribeFrame, which reads the shadows' places and the lamps'
    // layout.
    if (hasShadows) shadows.Draw(view, air.keyWay, tier);
    // From here on, after the shadows, to the end of the method: it goes with the projections that
    // pass through FarDepths::Of.
    const gl::FarDepths depths;
    lamps.Update(view.position, view.forward, air.night > 0.5f, tier.lampsInACell);

    const Vector2 size(picture.Light().Width(), picture.Light().Height());
    FrameData frame = DescribeFrame(camera, view, air, size);
    // The number of shadow cascades; 0 stands for no shadows.
    frame.forward.w = hasShadows ? static_cast<float>(tier.cascades) : 0;
    const bool showsSurroundings = tier.mirrors && camera.clear == Camera::Clear::Sky && !isMap;
    // Before the frame is sent and the meshes are collected, because it sends frame data of its
    // own through the same buffer and fills the same list of meshes.
    if (showsSurroundings) LookAround(view, frame);
    frame.Send(frameBuffer);
    sky.UpdateReflection(frame.air);
    // The height of this camera's share: half of a picture of 1080 pixels makes 540.
    CollectMeshes(view, size.y * camera.view.height);
    meshes.Send(air.night, air.awake);
    CollectBillboards(view, air.night > 0.5f, lists);
    DrawWorld(camera, view, frame, picture, showsSurroundings);
}

void WorldRenderer::DrawWorld(const Camera& camera, const CameraView& view, const FrameData& frame, HdrPicture& picture,
                              bool showsSurroundings)
{
    const bool isMap = camera.orthographic;
    const Vector2 size(picture.Light().Width(), picture.Light().Height());
    const Vector2 low = glm::round(Vector2(camera.view.x, camera.view.y) * size);
    // Both edges are rounded, not the size, so that neighbouring views meet. Thirds of 100 pixels
    // are cut at 33 and 67 and are 33, 34 and 33 wide; three rounded widths would leave a column
    // empty.
    const Vector2 high = glm::round(Vector2(camera.view.x, camera.view.y) * size + camera.view.Size() * size);
    const glm::ivec4 area(low, high - low);
    // Called again after each pass that works on the picture as a whole, since such a pass draws
    // into targets of its own.
    auto drawInto = [&] {
        glBindFramebuffer(GL_FRAMEBUFFER, picture.Light().Buffer());
        glViewport(area.x, area.y, area.z, area.w);
        glEnable(GL_DEPTH_TEST);
    };
    drawInto();
    Clear(camera, area);

    const bool occlusion = tier.occlusion && !isMap;
    if (occlusion)
    {
        // The corners are found in this depth and must be ready before the opaque meshes, which
        // are lit with them.
        DrawDepth(frame.viewProjection);
        picture.FindAmbientOcclusion(programs, view.projection);
        drawInto();
    }

    const bool isWet = frame.air.fog.y > 0 && !isMap;
    // Only for a view that fills the picture; on a split screen wet ground goes without mirrors.
    const bool mirrors = isWet && tier.mirrors && area == glm::ivec4(0, 0, glm::ivec2(size));
    auto bindLight = [&] {
        BindLight(picture, occlusion);
        // On the same unit as the reflection of the sky that BindLight has just bound, so it has
        // to come second.
        if (showsSurroundings) surroundings.Bind(SurfacePrograms::SkyUnit);
    };
    bindLight();
    const int lamplight = frame.lampGrid.w > 0 ? SurfacePrograms::Lamps : 0;
    meshes.DrawOpaque(surfaces, lamplight | (occlusion ? SurfacePrograms::DarkCorners : 0) |
                                    (isWet ? SurfacePrograms::Wet : 0) | (mirrors ? SurfacePrograms::Mirrors : 0) |
                                    (SnowCover::IsThere() && !isMap ? SurfacePrograms::Snow : 0));
    if (camera.clear == Camera::Clear::Sky) sky.Draw();
    if (mirrors)
    {
        // By now opaque meshes and sky are drawn and can be mirrored; what is transparent comes
        // later and is missing from the mirror.
        picture.MirrorInWetGround(programs, view.projection);
        drawInto();
        bindLight();
    }
    DrawTransparent(lamplight);
}

FrameData WorldRenderer::DescribeFrame(const Camera& camera, const CameraView& view, const Atmosphere& air,
                                       Vector2 pixels) const
{
    FrameData frame;
    frame.air = FrameData::Air(air);
    frame.air.fog.y = WetGround::Current();
    frame.air.fog.z = WetGround::IsPolished();
    // No farther than the camera sees, even if the tier allows more.
    frame.air.keyLight.w = std::min(tier.shadowDistance, camera.farDistance);
    // There is no weather on maps and cards.
    if (camera.orthographic || camera.clear == Camera::Clear::Color) frame.air.fog.x = 0;
    frame.viewProjection = gl::FarDepths::Of(view.projection) * view.view;
    // Without the camera's place, so that it leads from the screen to a direction from the eye,
    // and large coordinates cost no precision.
    frame.fromScreen = glm::inverse(view.projection * Matrix4(glm::mat3(view.view)));
    std::ranges::copy(shadows.Places(), frame.shadowPlaces);
    // Starts again every 10000 seconds: up to there a float still tells about a thousandth of a
    // second apart, and after days it no longer would.
    frame.eye = Vector4(view.position, static_cast<float>(std::fmod(time::Now(), 10000.0)));
    frame.forward = Vector4(view.forward, 0);
    frame.lampGrid = lamps.Layout();
    frame.pictureSize = Vector4(pixels, 1.0f / pixels);
    return frame;
}

// `height` of the view, in pixels.
void WorldRenderer::CollectMeshes(const CameraView& view, float height)
{
    meshes.Clear();
    standing.clear();
    // Metres that count as a detail at a distance of one metre. With a projection[1][1] of 1, 1000
    // pixels and a tier.detail of 1 it is 0.002, so at 100 metres it is 0.2 and things up to 0.4
    // metres are left out.
    const float detail = view.Pixel(height) * tier.detail;
    auto detailAt = [&](const Bounds& box) { return view.IsFlat() ? detail : view.DistanceTo(box) * detail; };
    CullingList::Find(
        view.Frustum(), [&](const Bounds& box, float size) { return size > detailAt(box) * 2; },
        [&](const CullingBox& box, const CullingEntry& entry) {
            if (!view.ShowsLayerAt(box.layer, box.bounds)) return;
            // Along the view rather than straight to the eye, as for billboards, so that both can
            // be sorted together.
            const float distance = glm::dot(box.bounds.center - view.position, view.forward);
            meshes.Add(box, entry, distance, detailAt(box.bounds));
            // Kept as pointers into the culling list, which must not change before
            // CollectBillboards has drawn the contact shadows.
            if (distance < FarthestContactShadow && entry.shape->foot) standing.push_back(&entry);
        });
}

// Of what is near: the corners are found in it, and each sample is then lit only once.
void WorldRenderer::DrawDepth(const Matrix4& viewProjection)
{
    constexpr float Farthest = 100; // metres to where such corners can be seen
    // Only depth is wanted; if the mask stayed off, later passes would leave no colour either.
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    for (const gl::Program* program : {&depth, &depthCutout})
    {
        program->Use();
        program->Set("into", viewProjection);
    }
    meshes.DrawDepth(depth, depthCutout, false, Farthest);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

// What is large, in its simplest form and without shadows.
void WorldRenderer::LookAround(const CameraView& view, FrameData frame)
{
    constexpr float Smallest = 3, Detail = 0.8f; // metres
    const Vector3 eye = view.position;
    surroundings.Update(eye, [&](const Matrix4& look, const Matrix4& projection) {
        frame.viewProjection = gl::FarDepths::Of(projection) * look;
        frame.fromScreen = glm::inverse(projection * Matrix4(glm::mat3(look)));
        // No shadows here: the cascades were laid out for the camera's view, not for the sides of
        // the cube.
        frame.forward.w = 0;
        frame.Send(frameBuffer);
        meshes.Clear(true); // the sides of a cube are seen from outside
        CullingList::Find(
            Frustum(projection * look), [&](const Bounds&, float size) { return size > Smallest; },
            [&](const CullingBox& box, const CullingEntry& entry) {
                // Only whether the layer is shown; its distance limit doesn't count here.
                if (!view.ShowsLayer(box.layer)) return;
                meshes.Add(box, entry, glm::distance(box.bounds.center, eye), Detail);
            });
        meshes.Send(frame.air.sun.w, frame.air.keyWay.w);
        // What shines in this picture reflects the sky alone, so that one picture of the
        // surroundings doesn't reflect another.
        sky.BindReflection(SurfacePrograms::SkyUnit);
        lamps.Bind(SurfacePrograms::LampUnit, SurfacePrograms::LampCellUnit);
        // Of the scene's needs only lamps are passed on; wetness, snow and dark corners are left
        // out.
        meshes.DrawOpaque(surfaces, frame.lampGrid.w > 0 ? SurfacePrograms::Lamps : 0);
        sky.Draw();
    });
}

void WorldRenderer::BindLight(const HdrPicture& picture, bool occlusion) const
{
    shadows.Bind(SurfacePrograms::ShadowUnit);
    sky.BindReflection(SurfacePrograms::SkyUnit);
    sky.BindNoise(SurfacePrograms::NoiseUnit);
    lamps.Bind(SurfacePrograms::LampUnit, SurfacePrograms::LampCellUnit);
    glActiveTexture(GL_TEXTURE0 + SurfacePrograms::OcclusionUnit);
    // Without occlusion an old picture is unbound; DarkCorners isn't asked for then either.
    glBindTexture(GL_TEXTURE_2D, occlusion ? picture.Occlusion() : 0);
}

void WorldRenderer::CollectBillboards(const CameraView& view, bool night, const std::vector<WorldList>& lists)
{
    billboards.Clear();
    // Needs what CollectMeshes has put into `standing` for this same camera.
    DrawContactShadows(billboards, view, standing);
    for (const Effect* effect : Running<Effect>::All())
    {
        const std::optional<Bounds> extent = effect->Extent();
        if (!extent || !view.Sees(effect->Owner().layer, *extent)) continue;
        // One distance for the whole effect, that of its centre: its parts are not sorted among
        // the transparent meshes one by one.
        billboards.Begin(glm::dot(extent->center - view.position, view.forward), {.texture = effect->Picture(),
                                                                                  .lit = effect->lit,
                                                                                  .additive = effect->additive,
                                                                                  .brightness = effect->brightness,
                                                                                  .lift = effect->lift,
                                                                                  .order = effect->order});
        effect->Draw(billboards, view);
    }
    DrawLampGlow(billboards, view, night);
    std::vector<BillboardVertex> corners;
    for (const WorldList& each : lists)
    {
        if (!view.ShowsLayer(each.layer)) continue;
        corners.clear();
        // The list is flat; its matrix puts it into the world. This is done once, and the commands
        // below pick their triangles from the same corners by index.
        for (const DrawVertex& vertex : each.list.vertices)
            corners.push_back({Vector3(each.place * Vector4(vertex.position, 0, 1)), vertex.uv, vertex.color});
        for (const DrawCommand& command : each.list.commands)
        {
            // The last column of the matrix is the place of the list. All its commands share this
            // distance and order, and only the stable sort in DrawTransparent keeps them in their
            // sequence.
            billboards.Begin(glm::dot(Vector3(each.place[3]) - view.position, view.forward),
                             {.texture = command.texture, .order = each.order});
            const auto first = each.list.indices.begin() + command.firstIndex;
            billboards.AddTriangles(corners, {first, first + command.indexCount});
        }
    }
    billboards.Send();
}

void WorldRenderer::DrawTransparent(int lamplight)
{
    std::vector<MeshBatches::Transparent> list;
    meshes.ListTransparent(list);
    constexpr int IsBillboard = -1;
    // A billboard goes into the list of meshes with a batch of -1 and its own number as the copy.
    for (int i = 0; i < billboards.Count(); ++i)
        list.push_back({billboards.Distance(i), IsBillboard, 0, i, billboards.Order(i)});
    // Lower orders first, and within one the farthest first: distances 5, 30 and 12 are drawn as
    // 30, 12, 5, and something of a higher order after them even from 40 metres.
    std::ranges::stable_sort(list, {}, [](const auto& each) { return std::pair(each.order, -each.distance); });

    glEnable(GL_BLEND);
    // Opaque things still hide what is behind them, but transparent ones don't cut holes into each
    // other.
    glDepthMask(GL_FALSE);
    for (auto first = list.begin(), last = first; first != list.end(); first = last)
    {
        if (first->batch == IsBillboard)
        {
            billboards.Draw(first->copy);
            ++last;
            continue;
        }
        // Neighbouring meshes go in one call, up to the next billboard: mesh, mesh, billboard,
        // mesh takes three rounds. The first is no billboard, so the run is never empty.
        last = std::ranges::find(first, list.end(), IsBillboard, &MeshBatches::Transparent::batch);
        // Set for each run, since billboards may blend in another way. Opacity has factors of its
        // own: 0.5 over nothing stays 0.5, where the factor for colour would make it 0.25.
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        meshes.DrawTransparent(surfaces, lamplight, SnowCover::IsThere() ? SurfacePrograms::Snow : 0, {first, last});
    }
    // The clearing at the start of Draw relies on depth being writable again.
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

}

#include "engine/render/world_renderer.h"

#include "engine/core/time.h"
#include "engine/render/color_space.h"
#include "engine/render/effect.h"
#include "engine/render/gl/card_texture.h"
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
}

Film& WorldRenderer::FindFilm(int width, int height)
{
    for (UsedFilm& each : films)
        if (!each.used && each.film->Fits(width, height))
        {
            each.used = true;
            return *each.film;
        }
    films.push_back({std::make_unique<Film>(width, height, tier), true});
    return *films.back().film;
}

void WorldRenderer::EndFrame()
{
    std::erase_if(films, [](const UsedFilm& each) { return !each.used; });
    for (UsedFilm& each : films) each.used = false;
}

void WorldRenderer::Draw(const std::vector<const Camera*>& cameras, const gl::Target& result, bool upsideDown,
                         const std::vector<WorldList>& lists)
{
    const glm::ivec2 size(glm::max(glm::vec2(result.Width(), result.Height()) * sharpness, 1.0f));
    Film& film = FindFilm(size.x, size.y);
    film.Light().Draw();
    glClearColor(0, 0, 0, upsideDown ? 0 : 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    for (const Camera* camera : cameras) DrawCamera(*camera, film, lists);
    film.Develop(programs, result, Atmosphere::Of(Daylight::Current()).night, upsideDown);
}

void WorldRenderer::Clear(const Camera& camera, const glm::ivec4& area) const
{
    glEnable(GL_SCISSOR_TEST);
    glScissor(area.x, area.y, area.z, area.w);
    glDepthMask(GL_TRUE);
    if (camera.clear == Camera::Clear::Color)
    {
        const Vector4 color = ToLight(camera.background);
        glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    if (camera.clear != Camera::Clear::Nothing) glClear(GL_DEPTH_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
}

void WorldRenderer::DrawCamera(const Camera& camera, Film& film, const std::vector<WorldList>& lists)
{
    const CameraView view(camera);
    const Atmosphere air = Atmosphere::Of(Daylight::Current());
    const bool hasShadows = !camera.orthographic && air.key.g > 0.001f;
    if (hasShadows) shadows.Draw(view, air.keyWay, tier);

    FrameData frame;
    frame.air = FrameData::Air(air);
    frame.air.keyLight.w = std::min(tier.shadowDistance, camera.farDistance);
    if (camera.orthographic) frame.air.fog.x = 0; // a map is seen through no haze
    frame.viewProjection = view.projection * view.view;
    frame.fromScreen = glm::inverse(view.projection * Matrix4(glm::mat3(view.view)));
    std::ranges::copy(shadows.Places(), frame.shadowPlaces);
    frame.eye = Vector4(view.position, static_cast<float>(std::fmod(time::Now(), 10000.0)));
    frame.forward = Vector4(view.forward, hasShadows ? tier.cascades : 0);
    lamps.Update(view.position, view.forward, air.night > 0.5f, tier.lampsInACell);
    frame.lampGrid = lamps.Layout();
    const Vector2 size(film.Light().Width(), film.Light().Height());
    frame.pictureSize = Vector4(size, 1.0f / size);
    frame.Send(frameBuffer);
    sky.UpdateReflection(frame.air);

    meshes.Clear();
    for (const MeshRenderer* renderer : Running<MeshRenderer>::All())
    {
        if (!renderer->Shape() || !view.Sees(*renderer)) continue;
        const Bounds& box = renderer->WorldBounds();
        const float detail = view.PixelAt(box, size.y * camera.view.height) * tier.detail;
        if (glm::length(box.extents) > detail)
            meshes.Add(*renderer, glm::dot(box.center - view.position, view.forward), detail);
    }
    meshes.Send();
    CollectPatches(view, air.night > 0.5f, lists);

    const Vector2 low = glm::round(Vector2(camera.view.x, camera.view.y) * size);
    const Vector2 high = glm::round(Vector2(camera.view.x, camera.view.y) * size + camera.view.Size() * size);
    const glm::ivec4 area(low, high - low);
    auto drawInto = [&] {
        glBindFramebuffer(GL_FRAMEBUFFER, film.Light().Buffer());
        glViewport(area.x, area.y, area.z, area.w);
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(GL_LEQUAL);
    };
    drawInto();
    Clear(camera, area);

    // The depth of everything first: the corners are found in it, and each sample is then lit only once.
    const bool occlusion = tier.occlusion && !camera.orthographic;
    if (occlusion)
    {
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        for (const gl::Program* program : {&depth, &depthCutout})
        {
            program->Use();
            program->Set("into", frame.viewProjection);
        }
        meshes.DrawDepth(depth, depthCutout, false);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        film.LookForOcclusion(programs, view.projection);
        drawInto();
    }

    BindLight(film, occlusion);
    const int lamplight = frame.lampGrid.w > 0 ? SurfacePrograms::Lamps : 0;
    meshes.DrawOpaque(surfaces, lamplight | (occlusion ? SurfacePrograms::DarkCorners : 0), air.night);
    if (camera.clear == Camera::Clear::Sky) sky.Draw();
    DrawTransparent(lamplight, air.night);
}

void WorldRenderer::BindLight(const Film& film, bool occlusion) const
{
    shadows.Bind(SurfacePrograms::ShadowUnit);
    sky.BindReflection(SurfacePrograms::SkyUnit);
    lamps.Bind(SurfacePrograms::LampUnit, SurfacePrograms::LampCellUnit);
    glActiveTexture(GL_TEXTURE0 + SurfacePrograms::OcclusionUnit);
    glBindTexture(GL_TEXTURE_2D, occlusion ? film.Occlusion() : 0);
}

void WorldRenderer::CollectPatches(const CameraView& view, bool night, const std::vector<WorldList>& lists)
{
    patches.Clear();
    for (const Effect* effect : Running<Effect>::All())
    {
        const std::optional<Bounds> extent = effect->Extent();
        if (!extent || !view.Sees(effect->Owner().layer, *extent)) continue;
        patches.Begin(glm::dot(extent->center - view.position, view.forward), {.texture = effect->Picture(),
                                                                               .lit = effect->lit,
                                                                               .shines = effect->shines,
                                                                               .brightness = effect->brightness,
                                                                               .lift = effect->lift,
                                                                               .order = effect->order});
        effect->Draw(patches, view);
    }
    DrawLampGlow(patches, view, night);
    std::vector<PatchVertex> corners;
    for (const WorldList& each : lists)
    {
        if (!view.ShowsLayer(each.layer)) continue;
        corners.clear();
        for (const DrawVertex& vertex : each.list.vertices)
            corners.push_back({Vector3(each.place * Vector4(vertex.position, 0, 1)), vertex.uv, vertex.color});
        for (const DrawCommand& command : each.list.commands)
        {
            patches.Begin(glm::dot(Vector3(each.place[3]) - view.position, view.forward), {command.texture});
            const auto first = each.list.indices.begin() + command.firstIndex;
            patches.AddTriangles(corners, {first, first + command.indexCount});
        }
    }
    patches.Send();
}

void WorldRenderer::DrawTransparent(int lamplight, float night)
{
    std::vector<MeshBatches::Transparent> list;
    meshes.ListTransparent(list);
    constexpr int IsPatch = -1;
    for (int i = 0; i < patches.Count(); ++i) list.push_back({patches.Distance(i), IsPatch, 0, i, patches.Order(i)});
    std::ranges::stable_sort(list, {}, [](const auto& each) { return std::pair(each.order, -each.distance); });

    glEnable(GL_BLEND);
    glDepthMask(GL_FALSE);
    for (const auto& each : list)
    {
        if (each.batch == IsPatch)
        {
            patches.Draw(each.copy);
            continue;
        }
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        meshes.DrawTransparent(surfaces, lamplight, each, night);
    }
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

}

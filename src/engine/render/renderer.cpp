/*
 * Keeps one renderer with its GL context, gathers the lists submitted during a frame and turns
 * them and the running cameras into one picture. Cameras that draw into textures go first, then
 * those of the screen, unless the world looks as it did and the kept picture serves instead. The
 * screen lists are drawn on top, and the result is stretched into the window if there is one. Both
 * collections are emptied by each draw, so whoever wants to be seen submits again for the next
 * frame. While there is no renderer, or it rests, submitting does nothing.
 */
#include "engine/render/renderer.h"

#include "engine/app/screen.h"
#include "engine/core/log.h"
#include "engine/render/culling_list.h"
#include "engine/render/dynamic_resolution.h"
#include "engine/render/flat_pass.h"
#include "engine/render/gl/gpu_texture.h"
#include "engine/render/running.h"
#include "engine/render/still_world.h"
#include "engine/render/world_renderer.h"

#include <SDL_image.h>
#include <map>

namespace engine::render
{

namespace
{
struct ScreenList
{
    std::shared_ptr<const DrawList> list;
    int order;
};

// What there is while a picture is drawn.
struct Renderer
{
    explicit Renderer(std::unique_ptr<gl::Context> context) : context(std::move(context)) {}

    void Draw();
    void DrawWorld();
    void DrawCameras(const gl::Target& result, const RenderTexture* target);

    // Members are destroyed in reverse order, so the first one outlives the others, whose GL
    // objects need a context to be made and deleted in.
    std::unique_ptr<gl::Context> context; // goes last
    SDL_Window* window = nullptr;
    bool rests = false;
    gl::Target picture;
    FlatPass flat;
    std::vector<ScreenList> screenLists;
    std::vector<WorldList> worldLists;
    std::map<int, std::unique_ptr<WorldRenderer>> worlds; // by quality tier; made anew after a change
    int worldQuality = 0;
    StillWorld still;
    DynamicResolution resolution;
};

std::unique_ptr<Renderer> renderer;
int quality = 8;
float sharpest = 1;

// Those that draw into the texture, or onto the screen.
void Renderer::DrawCameras(const gl::Target& result, const RenderTexture* target)
{
    std::vector<const Camera*> cameras;
    for (const Camera* camera : Running<Camera>::All())
        if (camera->target == target) cameras.push_back(camera);
    if (cameras.empty()) return;
    std::ranges::stable_sort(cameras, {}, &Camera::depth);
    if (std::exchange(worldQuality, Quality()) != Quality()) worlds.clear();
    const int best = std::ranges::max(cameras, {}, &Camera::quality)->quality;
    // Quality() is the upper limit: a wish of 8 at quality 7 gives 7, and a wish of 0 gives 6, the
    // lowest tier in the table.
    const int tier = Clamp(best, 6, Quality());
    auto& world = worlds[tier];
    if (!world) world = std::make_unique<WorldRenderer>(QualityTier::Of(tier));
    world->sharpness = target ? 1 : std::min(sharpest, resolution.Sharpness());
    world->Draw(cameras, result, target != nullptr, worldLists);
}

void Renderer::DrawWorld()
{
    std::vector<const RenderTexture*> targets;
    // Several cameras can share a texture, but it is listed once, as DrawCameras gathers all
    // cameras of a target by itself.
    for (const Camera* camera : Running<Camera>::All())
        if (camera->target && std::ranges::find(targets, camera->target.Get()) == targets.end())
            targets.push_back(camera->target);
    // Textures come before the picture, so that cameras of the screen find this frame's content in
    // them.
    for (const RenderTexture* target : targets) DrawCameras(gl::TargetOf(*target), target);
    picture.Draw();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    DrawCameras(picture, nullptr);
    for (auto& [tier, world] : worlds) world->EndFrame();
}

void Renderer::Draw()
{
    const auto begun = std::chrono::steady_clock::now();
    CullingList::Update();
    const int width = std::max(1, screen::Width()), height = std::max(1, screen::Height());
    picture.Resize(width, height, {.color = GL_RGBA8});
    const bool isStill = still.Show(picture, sharpest, worldLists);
    if (!isStill)
    {
        DrawWorld();
        still.Keep(picture);
    }
    // Not earlier, since both the comparison in Show and the cameras in DrawWorld read these
    // lists.
    worldLists.clear();

    picture.Draw();
    // Stable, so lists of equal order stay in the order in which they were submitted.
    std::ranges::stable_sort(screenLists, {}, &ScreenList::order);
    for (const ScreenList& each : screenLists) flat.DrawOnScreen(*each.list, width, height);
    screenLists.clear();

    // Off screen the finished picture just stays in its buffer, where SaveShot reads it.
    if (!window) return;
    int shownWidth = width, shownHeight = height;
    SDL_GL_GetDrawableSize(window, &shownWidth, &shownHeight);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.Buffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, shownWidth, shownHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    context->Present();
    // A frame that reused the kept picture says nothing about the cost of the world, so it isn't
    // measured.
    if (gl::Context::IsSoftware() && !isStill) resolution.Took(std::chrono::steady_clock::now() - begun);
}

class RenderSystem final : public System
{
public:
    void OnVisibility() override { Visibility::Update(); }
    void OnDraw() override
    {
        if (IsOpen()) renderer->Draw();
    }
};
ENGINE_SYSTEM(RenderSystem, 900)
}

void OpenWindow(SDL_Window* window)
{
    Close();
    if (auto context = gl::Context::OfWindow(window))
    {
        renderer = std::make_unique<Renderer>(std::move(context));
        renderer->window = window;
        Model::areDrawn = true;
    }
}

bool OpenOffscreen(int width, int height)
{
    screen::SetSize(width, height);
    // A resting renderer is woken and used again. In any other case, even if one is open, a new
    // one is made.
    if (!renderer || !std::exchange(renderer->rests, false))
    {
        Close();
        if (auto context = gl::Context::Offscreen()) renderer = std::make_unique<Renderer>(std::move(context));
    }
    Model::areDrawn = IsOpen();
    return IsOpen();
}

bool IsOpen() { return renderer && !renderer->rests; }

void Close()
{
    renderer.reset();
    Model::areDrawn = false;
}

void Rest()
{
    if (renderer) renderer->rests = true;
    Model::areDrawn = false;
}

void SubmitToScreen(const DrawList& list, int order)
{
    // Asks before the copy is made, so that a list costs nothing while nothing is drawn.
    if (IsOpen()) SubmitToScreen(std::make_shared<const DrawList>(list), order);
}

void SubmitToScreen(std::shared_ptr<const DrawList> list, int order)
{
    if (IsOpen()) renderer->screenLists.push_back({std::move(list), order});
}

void SubmitToWorld(const DrawList& list, const Matrix4& place, int layer, int order)
{
    if (IsOpen()) renderer->worldLists.push_back({list, place, layer, order});
}

bool SaveShot(const std::filesystem::path& file)
{
    // Draw makes the picture at least one pixel wide, so zero means that there is none yet. A
    // resting renderer can still save its last one.
    if (!renderer || renderer->picture.Width() == 0) return false;
    const int width = renderer->picture.Width(), height = renderer->picture.Height();
    std::vector<uint32_t> pixels(static_cast<size_t>(width) * height), turned;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, renderer->picture.Buffer());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = height - 1; y >= 0; --y) // rows come from the bottom
        turned.insert(turned.end(), pixels.begin() + y * width, pixels.begin() + (y + 1) * width);
    // Makes each pixel opaque, else alpha left over from blending would show as holes in the PNG.
    for (uint32_t& pixel : turned) pixel |= 0xff000000;
    // The surface only points at these pixels, so `turned` has to live until the surface is freed.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(turned.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool saved = surface && IMG_SavePNG(surface, file.string().c_str()) == 0;
    if (!saved) log::Error("the picture {} can't be saved: {}", file.string(), SDL_GetError());
    SDL_FreeSurface(surface);
    return saved;
}

// QualityTier::Of uses the tier as an index without a check, so it is limited here: 3 becomes 6,
// and 10 becomes 8.
void SetQuality(int tier) { quality = Clamp(tier, 6, 8); }
void SetSharpness(float most) { sharpest = most; }
int Quality() { return renderer && renderer->window && gl::Context::IsSoftware() ? 6 : quality; }

}

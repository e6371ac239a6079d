#include "engine/render/renderer.h"

#include "engine/app/screen.h"
#include "engine/core/log.h"
#include "engine/render/flat_pass.h"
#include "engine/render/gl/target.h"
#include "engine/render/visibility.h"

#include <SDL_image.h>

namespace engine::render
{

namespace
{
struct ScreenList
{
    DrawList list;
    int order;
};

// What there is while a picture is drawn.
struct Renderer
{
    explicit Renderer(std::unique_ptr<gl::Context> context) : context(std::move(context)) {}

    void Draw();

    std::unique_ptr<gl::Context> context; // goes last
    SDL_Window* window = nullptr;
    gl::Target picture;
    FlatPass flat;
    std::vector<ScreenList> screenLists;
};

std::unique_ptr<Renderer> renderer;
int quality = 8;

void Renderer::Draw()
{
    const int width = std::max(1, screen::Width()), height = std::max(1, screen::Height());
    picture.Resize(width, height, {.color = GL_RGBA8});
    picture.Draw();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);

    std::ranges::stable_sort(screenLists, {}, &ScreenList::order);
    for (const ScreenList& each : screenLists) flat.DrawOnScreen(each.list, width, height);
    screenLists.clear();

    if (!window) return;
    int shownWidth = width, shownHeight = height;
    SDL_GL_GetDrawableSize(window, &shownWidth, &shownHeight);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.Buffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, shownWidth, shownHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    context->Present();
}

class RenderSystem final : public System
{
public:
    void OnVisibility() override { Visibility::Update(); }
    void OnDraw() override
    {
        if (renderer) renderer->Draw();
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
    }
}

bool OpenOffscreen(int width, int height)
{
    Close();
    screen::SetSize(width, height);
    if (auto context = gl::Context::Offscreen()) renderer = std::make_unique<Renderer>(std::move(context));
    return IsOpen();
}

bool IsOpen()
{
    return renderer != nullptr;
}

void Close()
{
    renderer.reset();
}

void SubmitToScreen(const DrawList& list, int order)
{
    if (renderer) renderer->screenLists.push_back({list, order});
}

void SubmitToWorld(const DrawList&, const Matrix4&, int) {}

bool SaveShot(const std::filesystem::path& file)
{
    if (!renderer || renderer->picture.Width() == 0) return false;
    const int width = renderer->picture.Width(), height = renderer->picture.Height();
    std::vector<uint32_t> pixels(static_cast<size_t>(width) * height), turned;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, renderer->picture.Buffer());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = height - 1; y >= 0; --y) // rows come from the bottom
        turned.insert(turned.end(), pixels.begin() + y * width, pixels.begin() + (y + 1) * width);
    for (uint32_t& pixel : turned) pixel |= 0xff000000;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(turned.data(), width, height, 32, width * 4,
                                                              SDL_PIXELFORMAT_RGBA32);
    const bool saved = surface && IMG_SavePNG(surface, file.string().c_str()) == 0;
    if (!saved) log::Error("the picture {} can't be saved: {}", file.string(), SDL_GetError());
    SDL_FreeSurface(surface);
    return saved;
}

void SetQuality(int tier)
{
    quality = Clamp(tier, 6, 8);
}
int Quality()
{
    return quality;
}

}

#include "engine/app/window.h"

#include "engine/app/screen.h"
#include "engine/core/runtime.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/storage/files.h"

#include <SDL.h>
#include <fmt/format.h>
#include <sstream>

namespace engine
{

namespace
{
constexpr int Mouse = 0; // its number among the fingers
constexpr unsigned Covering = SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED;

bool HasDisplay()
{
    const char* driver = std::getenv("DISPLAY") ? "x11" : std::getenv("WAYLAND_DISPLAY") ? "wayland" : nullptr;
    if (!driver) return false;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, driver); // else it tries all it knows, off-screen ones too
    // Where no locale is set at all, accented letters would get lost on their way from the keyboard.
    if (!std::getenv("LC_ALL") && !std::getenv("LANG")) setenv("LC_CTYPE", "C.UTF-8", 0);
    return SDL_Init(SDL_INIT_VIDEO) == 0;
}

// A screen may have been unplugged since, and a damaged file may hold any size.
bool IsOnScreen(const SDL_Rect& window)
{
    SDL_Rect all{};
    bool isSeen = false;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
    {
        SDL_Rect display;
        if (SDL_GetDisplayBounds(i, &display) != 0) continue;
        isSeen |= SDL_HasIntersection(&display, &window);
        SDL_UnionRect(&all, &display, &all);
    }
    return isSeen && window.w <= all.w && window.h <= all.h;
}
}

Window::Place Window::ReadPlace(const std::filesystem::path& file, int width, int height)
{
    Place kept{};
    std::istringstream text(files::Read(file).value_or(""));
    text >> kept.x >> kept.y >> kept.width >> kept.height >> kept.covers;
    const SDL_Rect window{kept.x, kept.y, kept.width, kept.height};
    if (text && IsOnScreen(window)) return kept;
    return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height};
}

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height,
                                     const std::filesystem::path& placeFile)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a finger is not also a mouse
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    if (!HasDisplay()) throw std::runtime_error("There is no display.");
    const Place place = ReadPlace(placeFile, width, height);
    constexpr unsigned Flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    SDL_Window* window =
        SDL_CreateWindow(title.c_str(), place.x, place.y, place.width, place.height, Flags | (place.covers & Covering));
    if (window)
    {
        std::unique_ptr<Window> opened(new Window(window, place, placeFile));
        if (render::IsOpen()) return opened;
        throw std::runtime_error("This display offers no OpenGL 3.3.");
    }
    const std::string reason = SDL_GetError();
    SDL_Quit(); // else it keeps Ctrl+C to itself
    throw std::runtime_error(fmt::format("This display offers no OpenGL ({}).", reason));
}

Window::Window(SDL_Window* window, const Place& place, std::filesystem::path placeFile)
    : window(window), place(place), placeFile(std::move(placeFile))
{
    SDL_SetWindowMinimumSize(window, 480, 300); // smaller texts could not be read
    UpdateSize();
    render::OpenWindow(window);
}

Window::~Window()
{
    render::Close();
    SDL_DestroyWindow(window);
    SDL_Quit();
}

void Window::NotePlace()
{
    if (SDL_GetWindowFlags(window) & (Covering | SDL_WINDOW_MINIMIZED)) return;
    SDL_GetWindowPosition(window, &place.x, &place.y);
    int top = 0, left = 0; // a new window is placed by its frame
    SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr);
    place.x -= left;
    place.y -= top;
    SDL_GetWindowSize(window, &place.width, &place.height);
}

void Window::UpdateSize()
{
    NotePlace();
    int width, height;
    SDL_GL_GetDrawableSize(window, &width, &height);
    screen::SetSize(width, height);
    screen::SetDeviceOrientation(width >= height ? screen::Orientation::LandscapeLeft : screen::Orientation::Portrait);
    float dpi = 0;
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dpi, nullptr, nullptr);
    screen::SetDpi(dpi);
}

void Window::Close()
{
    place.covers = SDL_GetWindowFlags(window) & Covering;
    SDL_HideWindow(window);
    if (!placeFile.empty())
        files::WriteCache(placeFile,
                          fmt::format("{} {} {} {} {}\n", place.x, place.y, place.width, place.height, place.covers));
}

bool Window::HandleEvents()
{
    SDL_Event event;
    while (SDL_PollEvent(&event)) Handle(event);
    const bool waits = minimised;
    while (minimised && !Runtime::Get().HasQuit())
        if (SDL_WaitEvent(&event)) Handle(event);
    return waits;
}

void Window::Handle(const SDL_Event& event)
{
    auto minimise = [&](bool on) {
        if (std::exchange(minimised, on) != on) Runtime::Get().SetPaused(on);
    };
    switch (event.type)
    {
    case SDL_QUIT: return Runtime::Get().Quit();
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        if (!keys.Take(event.key, SDL_GetKeyboardFocus() != nullptr)) return;
        return void(SDL_SetWindowFullscreen(
            window, SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP));
    case SDL_TEXTINPUT: return input::SendText(event.text.text);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEMOTION: return HandleMouse(event);
    case SDL_MOUSEWHEEL: return input::SendWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return input::SendTouch(Mouse + 1 + static_cast<int>(event.tfinger.fingerId),
                                event.type == SDL_FINGERDOWN ? input::Phase::Began
                                : event.type == SDL_FINGERUP ? input::Phase::Ended
                                                             : input::Phase::Moved,
                                {event.tfinger.x * screen::Width(), (1 - event.tfinger.y) * screen::Height()});
    case SDL_WINDOWEVENT: break;
    default: return;
    }
    switch (event.window.event)
    {
    case SDL_WINDOWEVENT_SIZE_CHANGED: return UpdateSize();
    case SDL_WINDOWEVENT_MOVED: return NotePlace();
    case SDL_WINDOWEVENT_FOCUS_GAINED: return Runtime::Get().SetFocused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST: return Runtime::Get().SetFocused(false);
    case SDL_WINDOWEVENT_LEAVE: return input::SendMouse(std::nullopt);
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN: return minimise(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN: return minimise(false);
    }
}

void Window::HandleMouse(const SDL_Event& event)
{
    auto pixelOf = [&](int x, int y) {
        int width, height; // of the window, which counts in points where the display is a fine one
        SDL_GetWindowSize(window, &width, &height);
        return Vector2((x + 0.5f) * screen::Width() / width, (height - y - 0.5f) * screen::Height() / height);
    };
    if (event.type == SDL_MOUSEMOTION)
    {
        const Vector2 pixel = pixelOf(event.motion.x, event.motion.y);
        return mouseDown ? input::SendTouch(Mouse, input::Phase::Moved, pixel) : input::SendMouse(pixel);
    }
    const bool down = event.type == SDL_MOUSEBUTTONDOWN;
    if (event.button.button == SDL_BUTTON_RIGHT) return input::SendKey("Right Button", down);
    if (event.button.button == SDL_BUTTON_MIDDLE) return input::SendKey("Middle Button", down);
    if (event.button.button != SDL_BUTTON_LEFT) return;
    mouseDown = down;
    const Vector2 pixel = pixelOf(event.button.x, event.button.y);
    input::SendTouch(Mouse, mouseDown ? input::Phase::Began : input::Phase::Ended, pixel);
    input::SendMouse(mouseDown ? std::nullopt : std::optional(pixel));
}

}

// The game's window on a desktop, with its event loop: hands mouse, fingers and keys to the game.
#pragma once

#include <memory>
#include <string>

struct SDL_Window;
union SDL_Event;

namespace engine
{

class Window
{
public:
    // None where there is no display.
    static std::unique_ptr<Window> Open(const std::string& title, int width, int height);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // While the window is minimised this waits, and the game stands still. True after such a time.
    bool HandleEvents();

private:
    explicit Window(SDL_Window* window);
    void Handle(const SDL_Event& event);
    void HandleKey(const SDL_Event& event);
    void HandleMouse(const SDL_Event& event);
    void UpdateSize();

    SDL_Window* window;
    bool minimised = false;
    bool mouseDown = false;
};

}

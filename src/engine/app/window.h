// The game's window on a desktop, with its event loop: hands mouse, fingers and keys to the game.
#pragma once

#include "engine/app/window_keys.h"

#include <filesystem>
#include <memory>
#include <string>

struct SDL_Window;
union SDL_Event;

namespace engine
{

class Window
{
public:
    // It opens as it was closed, where a file is named that keeps this. Throws std::runtime_error where there is no display, or one
    // without OpenGL.
    static std::unique_ptr<Window> Open(const std::string& title, int width, int height,
                                        const std::filesystem::path& placeFile = {});
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // While the window is minimised this waits, and the game stands still. True after such a time.
    bool HandleEvents();
    // For the player the game has ended, whatever it still has to tidy up.
    void Close();

private:
    struct Place
    {
        int x, y, width, height; // of the window while it covers only a part of the screen
        unsigned covers = 0;     // SDL's flag where it covers all of it
    };
    static Place ReadPlace(const std::filesystem::path& file, int width, int height);

    Window(SDL_Window* window, const Place& place, std::filesystem::path placeFile);
    void NotePlace();
    void Handle(const SDL_Event& event);
    void HandleMouse(const SDL_Event& event);
    void UpdateSize();

    SDL_Window* window;
    Place place;
    const std::filesystem::path placeFile;
    WindowKeys keys;
    bool minimised = false;
    bool mouseDown = false;
};

}

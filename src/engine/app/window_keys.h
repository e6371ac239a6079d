// The keys of a desktop. The window keeps F11, and Return together with Alt, which change between a window and the full screen; all
// others are the game's.
#pragma once

struct SDL_KeyboardEvent;

namespace engine
{

class WindowKeys
{
public:
    // True where the window is to change. Else the game has heard of the key. One that is let go because the player went to another
    // window, as with Alt and Tab, comes without focus.
    bool Take(const SDL_KeyboardEvent& event, bool hasFocus);

private:
    bool isAltForWindow = false;
};

}

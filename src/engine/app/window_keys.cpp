#include "engine/app/window_keys.h"

#include "engine/input/input.h"

#include <SDL.h>

namespace engine
{

bool WindowKeys::Take(const SDL_KeyboardEvent& event, bool hasFocus)
{
    const SDL_Keysym& key = event.keysym;
    const bool isDown = event.type == SDL_KEYDOWN;
    const char* name = SDL_GetKeyName(key.sym);
    // Whom it is for shows only when it is let go.
    if (key.sym == SDLK_LALT)
    {
        if (isDown && !event.repeat) isAltForWindow = false;
        for (bool state : {true, false})
            if (!isDown && !isAltForWindow && hasFocus) input::SendKey(name, state);
        return false;
    }
    if (isDown && (key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT)))
    {
        isAltForWindow = true;
        return !event.repeat;
    }
    input::SendKey(name, isDown);
    return false;
}

}

#include "engine/app/window_keys.h"

#include "engine/input/input.h"

#include <SDL.h>

namespace engine
{

// The letter that is on the key. One that the layout has nowhere, as all in Arabic, is where it usually is.
static const char* NameOf(const SDL_Keysym& key)
{
    const SDL_Keycode letter = 'a' + (key.scancode - SDL_SCANCODE_A);
    const bool isLost = letter >= 'a' && letter <= 'z' && SDL_GetScancodeFromKey(letter) == SDL_SCANCODE_UNKNOWN;
    return isLost ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

bool WindowKeys::Take(const SDL_KeyboardEvent& event, bool hasFocus)
{
    const SDL_Keysym& key = event.keysym;
    const bool isDown = event.type == SDL_KEYDOWN;
    const char* name = NameOf(key);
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

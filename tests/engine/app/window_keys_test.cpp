#include "engine/app/window_keys.h"
#include "engine/input/input.h"
#include "support/engine_test.h"

#include <SDL.h>

namespace engine
{

class WindowKeysTest : public EngineTest
{
protected:
    // Whether the window changes.
    bool Send(SDL_Keycode key, bool isDown, Uint16 with = KMOD_NONE, Uint8 repeats = 0, bool hasFocus = true,
              SDL_Scancode place = SDL_SCANCODE_UNKNOWN)
    {
        SDL_KeyboardEvent event{};
        event.keysym.scancode = place;
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.keysym.sym = key;
        event.keysym.mod = with;
        event.repeat = repeats;
        const bool changes = keys.Take(event, hasFocus);
        Frames(1);
        for (const char* name : {"Left Alt", "Return", "F11", "W"})
            if (input::WasKeyPressed(name)) heard += std::string(name) + ". ";
        return changes;
    }

    WindowKeys keys;
    std::string heard; // by the game
};

TEST_F(WindowKeysTest, AltWithReturnOnlyChangesTheWindow)
{
    Send(SDLK_LALT, true);
    EXPECT_TRUE(Send(SDLK_RETURN, true, KMOD_LALT));
    EXPECT_FALSE(Send(SDLK_RETURN, true, KMOD_LALT, 1)) << "it is still held";
    Send(SDLK_RETURN, false, KMOD_LALT);
    Send(SDLK_LALT, false);
    Send(SDLK_LALT, true);
    Send(SDLK_LALT, false, KMOD_NONE, 0, false); // another window has come with Tab
    EXPECT_TRUE(Send(SDLK_F11, true));
    Send(SDLK_F11, false);
    EXPECT_EQ(heard, "");

    Send(SDLK_w, true);
    EXPECT_TRUE(input::IsKeyDown("W"));
    Send(SDLK_w, false);
    Send(SDLK_LALT, true);
    Send(SDLK_LALT, false);
    EXPECT_FALSE(Send(SDLK_RETURN, true));
    EXPECT_EQ(heard, "W. Left Alt. Return. ");
}

TEST_F(WindowKeysTest, WithoutLatinLettersTheKeysPlaceCounts)
{
    constexpr SDL_Keycode Lam = 0x644; // where others have their G
    Send(Lam, true, KMOD_NONE, 0, true, SDL_SCANCODE_G);
    EXPECT_TRUE(input::IsKeyDown("G"));

    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0); // now there is a layout, with all of them
    Send(SDLK_a, true, KMOD_NONE, 0, true, SDL_SCANCODE_Q);
    EXPECT_TRUE(input::IsKeyDown("A"));
    EXPECT_FALSE(input::IsKeyDown("Q"));
    SDL_Quit();
}

}

// The OpenGL 3.3 context: that of a window, or one without any display. There is one at a time.
#pragma once

#include <memory>

struct SDL_Window;

namespace engine::gl
{

class Context
{
public:
    virtual ~Context() = default;
    // Shows what was drawn into the default frame buffer.
    virtual void Present() {}

    // None, after a line in the log, where the machine has no such thing.
    static std::unique_ptr<Context> OfWindow(SDL_Window* window);
    static std::unique_ptr<Context> Offscreen();

    // Tells contexts apart; 0 while there is none.
    static unsigned Current();
    // No GPU: the processor draws, so everything costs many times as much.
    static bool IsSoftware();

protected:
    static void Opened();
    static void Closed();
};

}

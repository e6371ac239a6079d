/*
 * Opens an OpenGL 3.3 core context, on an SDL window or off screen through EGL, and remembers
 * which one is current. OfWindow and Offscreen build an object whose constructor tries to open it;
 * IsOpen then decides between handing it out and logging the failure with a null result. Once the
 * context is current, the constructor calls Opened, which gives it a number and looks at the
 * renderer's name; the destructor calls Closed, which sets the number to 0.
 */
#include "engine/render/gl/context.h"

#include "engine/core/log.h"

#include <SDL.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>

namespace engine::gl
{

namespace
{
// Numbers count up from 1, so that a new context can be told from one that was closed; 0 is none.
unsigned current = 0, last = 0;
bool software = false;

class WindowContext final : public Context
{
public:
    explicit WindowContext(SDL_Window* window) : window(window)
    {
        // SDL reads these while it creates the context, so they come first.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
        context = SDL_GL_CreateContext(window);
        if (!context) return;
        Opened();
        // -1 waits for the screen but shows a late frame at once; where that isn't offered, 1
        // waits every time.
        if (SDL_GL_SetSwapInterval(-1) != 0) SDL_GL_SetSwapInterval(1);
    }
    ~WindowContext() override
    {
        // One that never opened must not reset the number, which may belong to another.
        if (!context) return;
        Closed();
        SDL_GL_DeleteContext(context);
    }
    bool IsOpen() const { return context != nullptr; }
    void Present() override { SDL_GL_SwapWindow(window); }

private:
    SDL_Window* window;
    SDL_GLContext context;
};

class OffscreenContext final : public Context
{
public:
    OffscreenContext() { context = Create(); }
    ~OffscreenContext() override
    {
        if (context != EGL_NO_CONTEXT)
        {
            Closed();
            // Lets go of it first, as EGL puts off destroying a context that is still current.
            eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
            eglDestroyContext(display, context);
        }
        if (display != EGL_NO_DISPLAY) eglTerminate(display);
    }
    bool IsOpen() const { return context != EGL_NO_CONTEXT; }

private:
    EGLContext Create()
    {
        // This platform needs no display server; where it fails, the default display is tried.
        display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr))
        {
            display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
            if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr)) return EGL_NO_CONTEXT;
        }
        // Without this, EGL would make a context for OpenGL ES.
        eglBindAPI(EGL_OPENGL_API);
        const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
        const EGLint version[] = {
            EGL_CONTEXT_MAJOR_VERSION,           3,       EGL_CONTEXT_MINOR_VERSION, 3, EGL_CONTEXT_OPENGL_PROFILE_MASK,
            EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
        const EGLint size[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE}; // pictures have buffers of their own
        EGLConfig config;
        EGLint count = 0;
        if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0) return EGL_NO_CONTEXT;
        EGLContext made = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
        if (made == EGL_NO_CONTEXT) return made;
        EGLSurface surface = eglCreatePbufferSurface(display, config, size);
        // Where no surface could be made, this can still succeed if the driver does without one.
        if (eglMakeCurrent(display, surface, surface, made))
        {
            Opened();
            return made;
        }
        // The destructor only knows the context that is returned, so this one has to go here.
        eglDestroyContext(display, made);
        return EGL_NO_CONTEXT;
    }

    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
};
}

unsigned Context::Current() { return current; }
bool Context::IsSoftware() { return software; }

void Context::Opened()
{
    current = ++last;
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // These names belong to renderers that draw on the processor.
    software =
        std::ranges::any_of(std::initializer_list<std::string_view>{"llvmpipe", "softpipe", "SWR", "SwiftShader"},
                            [&](auto name) { return renderer.find(name) != renderer.npos; });
    log::Debug("OpenGL {}, {}", reinterpret_cast<const char*>(glGetString(GL_VERSION)), renderer);
}

void Context::Closed() { current = 0; }

std::unique_ptr<Context> Context::OfWindow(SDL_Window* window)
{
    auto context = std::make_unique<WindowContext>(window);
    if (context->IsOpen()) return context;
    log::Error("no picture: this machine offers no OpenGL 3.3 ({})", SDL_GetError());
    return nullptr;
}

std::unique_ptr<Context> Context::Offscreen()
{
    auto context = std::make_unique<OffscreenContext>();
    if (context->IsOpen()) return context;
    log::Warning("no off-screen picture: this machine offers no OpenGL 3.3 without a display");
    return nullptr;
}

}

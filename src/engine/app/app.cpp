#include "engine/app/app.h"

#include "engine/core/log.h"

#include <SDL.h>

namespace engine::app
{

namespace
{
int frameRate = 60;
std::vector<std::string> openedPages;
bool developmentEditor = false;
}

void SetFrameRate(int framesPerSecond) { frameRate = std::max(1, framesPerSecond); }
int FrameRate() { return frameRate; }

void OpenWebPage(std::string_view address)
{
    constexpr std::string_view Schemes[] = {"https://", "http://", "market://"};
    if (std::ranges::none_of(Schemes, [&](std::string_view scheme) { return address.starts_with(scheme); }))
        return log::Warning("\"{}\" is no web page", address);
    openedPages.emplace_back(address);
    if (SDL_WasInit(SDL_INIT_VIDEO) && SDL_OpenURL(openedPages.back().c_str()) != 0)
        log::Warning("no browser opens {}: {}", address, SDL_GetError());
}
const std::vector<std::string>& OpenedWebPages() { return openedPages; }

bool IsDevelopmentEditor() { return developmentEditor; }
void SetDevelopmentEditor(bool on) { developmentEditor = on; }

}

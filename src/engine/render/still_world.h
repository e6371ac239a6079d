// While the game stands still, as in a pause, the cameras mostly see what they saw in the frame before. Then the last picture of
// the world stays, and only the interface is drawn.
#pragma once

#include "engine/render/gl/target.h"
#include "engine/render/world_renderer.h"

#include <optional>

namespace engine
{

class StillWorld
{
public:
    // Puts the kept picture there. False where the world has to be drawn.
    bool Show(const gl::Target& picture, float sharpness, const std::vector<WorldList>& lists);
    // What was drawn since.
    void Keep(const gl::Target& picture);

private:
    std::optional<uint64_t> looks; // of the world; none while time passes
    gl::Target kept;
};

}

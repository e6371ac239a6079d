// The sky behind the world, and a small cube map of it that shiny surfaces reflect.
#pragma once

#include "engine/render/frame_data.h"

namespace engine
{

class SkyPass
{
public:
    SkyPass();

    // Where the picture is still empty.
    void Draw() const;
    // Only when the light has changed.
    void UpdateReflection(const FrameData::Air& air);
    void BindReflection(int unit) const;
    void BindNoise(int unit) const;

private:
    void PrepareToFill() const;

    gl::Program back, cube;
    gl::VertexArray nothing;
    gl::TextureName noise, reflection;
    gl::FrameBuffer buffer;
    FrameData::Air reflected;
};

}

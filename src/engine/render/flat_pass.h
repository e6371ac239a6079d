// Draws lists of flat triangles: the interface, and what of it stands in the world.
#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/gl/program.h"

namespace engine
{

class FlatPass
{
public:
    FlatPass();

    // Over what is there, in the pixels of a picture of this size.
    void DrawOnScreen(const DrawList& list, int width, int height);

private:
    void Send(const DrawList& list);

    gl::Program program;
    gl::VertexArray layout;
    gl::Buffer vertices, indices;
};

}

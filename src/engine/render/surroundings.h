// A small picture of what stands around, on the sides of a cube, for paint and glass to reflect. Taken anew in the next
// scene, at the next place and every few seconds, one side in a frame.
#pragma once

#include "engine/core/math.h"
#include "engine/render/gl/handle.h"

#include <functional>

namespace engine
{

class Surroundings
{
public:
    // `draw`: everything that is seen from the place of the eye, into what is bound.
    using Draw = std::function<void(const Matrix4& view, const Matrix4& projection)>;
    void Update(Vector3 eye, const Draw& draw);
    void Bind(int unit) const;

private:
    struct Picture
    {
        gl::TextureName sides;
        Vector3 place;
    };
    void Make();
    void TakeSide(const Draw& draw);

    Picture shown, next;
    int side = Sides; // that comes next; after the last one it rests
    int rest = 0;     // frames until the next picture of the same place: light and houses may have changed
    float sceneAge = 0;
    gl::TextureName depth;
    gl::FrameBuffer buffer;

    static constexpr int Sides = 6, Size = 96;
};

}

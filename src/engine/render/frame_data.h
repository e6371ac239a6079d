// What all shaders of the world share, laid out as in shaders/frame.glsl.
#pragma once

#include "engine/core/math.h"
#include "engine/render/atmosphere.h"
#include "engine/render/gl/program.h"

namespace engine
{

struct FrameData
{
    Matrix4 viewProjection, fromScreen, shadowPlaces[3];
    Vector4 eye, forward;
    struct Air
    {
        Vector4 sun, moon, keyWay, keyLight, lightAbove, lightBelow, zenith, horizon, glow, cloud, cloudShade, fogLight,
            fog;

        Air() = default;
        explicit Air(const Atmosphere& from);
    } air;
    Vector4 lampGrid, pictureSize;

    // The shader reads what was sent last.
    static void Connect(const gl::Program& program);
    void Send(gl::Buffer& buffer) const;
};

}

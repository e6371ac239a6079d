// The shaders that light surfaces: one for each thing that a surface may need, so that a matte wall by day costs
// little.
#pragma once

#include "engine/render/gl/program.h"
#include "engine/render/material.h"
#include "engine/render/quality.h"

#include <array>

namespace engine
{

class SurfacePrograms
{
public:
    explicit SurfacePrograms(const QualityTier& tier) : tier(tier) {}

    enum Need { Shine = 1, Holes = 2, Picture = 4, Lamps = 8, DarkCorners = 16, Wet = 32, Mirrors = 64, Snow = 128 };
    static int NeedsOf(const Material& material);
    const gl::Program& For(int needs);

    // The texture units of what all of them look up.
    enum Unit { PictureUnit, ShadowUnit, SkyUnit, LampUnit, LampCellUnit, OcclusionUnit, LookUnit, NoiseUnit };

private:
    const QualityTier& tier;
    std::array<gl::Program, 256> programs; // made when first asked for
};

}

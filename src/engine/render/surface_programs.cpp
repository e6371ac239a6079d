/*
 * Turns a sum of Need flags into a shader program: NeedsOf gives the flags that depend on the
 * material, the caller adds those of the scene, such as lamps or snow, and For takes the sum as
 * the index of the program. A combination is built at its first use and kept, so later calls only
 * look it up.
 */
#include "engine/render/surface_programs.h"

#include "engine/render/frame_data.h"
#include "engine/render/shaders.h"

namespace engine
{

int SurfacePrograms::NeedsOf(const Material& material)
{
    constexpr float Matte = 0.7f; // roughness from which nothing is reflected that one would notice
    return (material.roughness < Matte ? Shine : 0) | (material.blend == Material::Blend::Cutout ? Holes : 0) |
           (material.texture ? Picture : 0);
}

// The sum is an index without a check: it must lie between 0 and 255.
const gl::Program& SurfacePrograms::For(int needs)
{
    gl::Program& program = programs[needs];
    if (program) return program;
    const std::string taps = "SHADOW_TAPS " + std::to_string(tier.shadowTaps);
    std::vector<std::string_view> definitions{taps};
    if (needs & Shine) definitions.push_back("SHINY");
    if (needs & Holes) definitions.push_back("CUTOUT");
    if (needs & Picture) definitions.push_back("PICTURE");
    if (needs & Lamps) definitions.push_back("LAMPS");
    if (needs & DarkCorners) definitions.push_back("OCCLUSION");
    // Mirrors counts only together with Wet, and neither with Shine: 1 + 32 + 64 = 97 defines
    // SHINY alone.
    const bool getsWet = needs & Wet && !(needs & Shine); // what shines reflects enough when it is dry
    if (getsWet) definitions.push_back("WET");
    if (getsWet && needs & Mirrors) definitions.push_back("MIRRORS");
    if (needs & Snow) definitions.push_back("SNOW");
    program =
        gl::Program("surface", {shaders::Frame, shaders::Instance, shaders::WetGround, shaders::Surface}, definitions);
    FrameData::Connect(program);
    // A program remembers its units, so setting them once is enough, as long as those who draw
    // bind to the same ones.
    program.SetUnits({{"picture", PictureUnit},
                      {"shadows", ShadowUnit},
                      {"sky", SkyUnit},
                      {"lamps", LampUnit},
                      {"lampCells", LampCellUnit},
                      {"occlusion", OcclusionUnit},
                      {"looks", LookUnit},
                      {"noise", NoiseUnit}});
    return program;
}

}

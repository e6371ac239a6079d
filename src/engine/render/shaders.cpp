/*
 * Holds the shader sources as constants of the program, so nothing is read from disk while it
 * runs, and a changed shader needs a new build.
 */
#include "engine/render/shaders.h"

namespace engine::shaders
{

// An include needs a line of its own, so the semicolon follows on the next. The extern
// declarations in the header let other files see these constants, which would otherwise be private
// to this one.
const std::string_view Frame =
#include "engine/render/shaders/frame.glsl"
    ;
const std::string_view Instance =
#include "engine/render/shaders/instance.glsl"
    ;
const std::string_view Depth =
#include "engine/render/shaders/depth.glsl"
    ;
const std::string_view Surface =
#include "engine/render/shaders/surface.glsl"
    ;
const std::string_view Sky =
#include "engine/render/shaders/sky.glsl"
    ;
const std::string_view WetGround =
#include "engine/render/shaders/wet_ground.glsl"
    ;
const std::string_view Screen =
#include "engine/render/shaders/screen.glsl"
    ;
const std::string_view AmbientOcclusion =
#include "engine/render/shaders/ambient_occlusion.glsl"
    ;
const std::string_view Bloom =
#include "engine/render/shaders/bloom.glsl"
    ;
const std::string_view ToneMapping =
#include "engine/render/shaders/tone_mapping.glsl"
    ;
const std::string_view Antialiasing =
#include "engine/render/shaders/antialiasing.glsl"
    ;
const std::string_view Billboard =
#include "engine/render/shaders/billboard.glsl"
    ;
const std::string_view Flat =
#include "engine/render/shaders/flat.glsl"
    ;

}

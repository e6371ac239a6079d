// The sources of the shaders, from the folder of that name. Each file is one text in C++.
#pragma once

#include <string_view>

namespace engine::shaders
{

#define ENGINE_SHADER(name) extern const std::string_view name;
ENGINE_SHADER(Frame)
ENGINE_SHADER(Instance)
ENGINE_SHADER(Depth)
ENGINE_SHADER(Surface)
ENGINE_SHADER(Sky)
ENGINE_SHADER(WetGround)
ENGINE_SHADER(Screen)
ENGINE_SHADER(AmbientOcclusion)
ENGINE_SHADER(Bloom)
ENGINE_SHADER(ToneMapping)
ENGINE_SHADER(Antialiasing)
ENGINE_SHADER(Flat)
ENGINE_SHADER(Billboard)
#undef ENGINE_SHADER

}

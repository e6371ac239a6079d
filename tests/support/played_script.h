// The game itself, played by a script: a run of its own, with the saves of the test.
#pragma once

#include "engine/storage/files.h"

#include <fmt/format.h>

// What the game complains about: what its script can't do, and whatever is wrong with the scenes.
inline std::string Play(const char* script, const char* scene, const char* options = "")
{
    const auto game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game";
    FILE* pipe = popen(fmt::format("{} --headless --scene {} --data {} --script tests/{}.script {} 2>&1", game.string(),
                                   scene, engine::files::DataFolder().string(), script, options)
                           .c_str(),
                       "r");
    std::string said;
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) said += static_cast<char>(letter);
    return pclose(pipe) == 0 ? said : "It failed. " + said;
}

// Runs a game from its command line to its end.
#pragma once

#include <string>
#include <vector>

namespace engine
{

struct Game
{
    std::string title;
    std::string firstScene;
    std::vector<std::string> (*findMistakes)() = nullptr; // in all authored data: --check
};

// The result is what main returns: 0, 1 when the game or its script failed, 2 for a command line that makes
// no sense.
int Run(const Game& game, int argc, char** argv);

}

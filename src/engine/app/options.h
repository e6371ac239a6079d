// The command line of the game.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace engine
{

struct Options
{
    bool help = false;
    bool headless = false; // a clock set by hand, no window, no sound, no waiting
    bool developer = false;
    bool showsColliders = false;
    bool check = false;
    std::string scene; // empty: the game's first
    float seconds = 0; // of play, after the script
    int width = 1280, height = 720;
    bool isSized = false; // by the player
    std::optional<uint64_t> seed;
    std::string language;
    std::filesystem::path script, shot, data;
    std::optional<std::string> classes; // to be described; empty: all of them

    // Throws std::invalid_argument, which names what is wrong.
    static Options Read(const std::vector<std::string>& arguments);
    static std::string Help();

    // Else the player does.
    bool EndsItself() const { return headless || seconds > 0 || !script.empty() || !shot.empty(); }
};

}

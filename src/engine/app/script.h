// A script plays the game in place of a player. One action a line; # begins a remark.
//
//     wait for Menu/Play                    # until the element shows; "within 60" in place of 20 seconds
//     press Menu/Play
//     expect Level 1                        # a text on the screen that holds these words
//     hold Pedals/Accelerate                # until it is released
//     press key Left for 1.5
//     release Pedals/Accelerate
//     drag Wheel by 200 0 for 0.5           # pixels to the right and up
//     wait 2
//     picture build/level.png
//
// Elements are found by name or by path. What can't be done ends the script with the file, the line and the
// reason.
#pragma once

#include "engine/core/routine.h"

#include <filesystem>
#include <string>
#include <vector>

namespace engine
{

class Script
{
public:
    // Throws std::invalid_argument, which names every line that is wrong.
    static Script Read(const std::filesystem::path& file);

    // Throws where an action can't be done.
    Routine Run() const;

private:
    using Words = std::vector<std::string>;
    struct Verb;
    struct Action
    {
        std::string place; // "level.script:12"
        const Verb* verb;
        Words words;
    };
    static const std::vector<Verb>& Verbs();

    std::vector<Action> actions;
};

// Of the frame in which it is called. Throws where there is no picture to take.
Routine TakePicture(std::filesystem::path file);

}

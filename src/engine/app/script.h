// A script plays the game in place of a player. One action a line; # begins a remark.
//
//     wait for Menu                         # until the object shows: active, and on the screen
//     press Menu/Play                       # an element of the interface, as soon as a finger can reach it
//     expect Level 1 within 60              # a text on the screen that holds these words
//     hold Pedals/Accelerate                # until it is released
//     press key Left for 1.5
//     release Pedals/Accelerate
//     drag Wheel by 200 0 for 0.5           # pixels to the right and up
//     write Marie                           # into the text field that was pressed last
//     wait 2
//     picture build/level.png
//
// Objects are found by name or by path. Each line is given 20 seconds, or those after "within"; what can't be done
// then ends the script with the file, the line and the reason.
#pragma once

#include "engine/core/routine.h"

#include <filesystem>
#include <map>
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
    // The elements that are held, with their fingers.
    using Hands = std::map<std::string, int>;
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

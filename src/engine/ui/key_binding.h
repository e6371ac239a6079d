// A keyboard shortcut, which holds the element like a finger: it presses, drags nothing, and is refused where a finger
// would be, behind an open dialog or on something hidden. Keys type into a text field while one has the keyboard.
#pragma once

#include "engine/core/component.h"

#include <string>
#include <vector>

namespace engine
{

class KeyBinding : public Component
{
    COMPONENT(KeyBinding)

public:
    std::vector<std::string> keys; // "Space", "W"; see input.h
    bool isPedal = false;          // a key that went down behind a dialog counts once that has closed

private:
    void OnFrame() override;
    void OnDisable() override;

    std::string held;
    int finger = 0;
};

}

// Radio buttons: at most one of its toggles is on.
#pragma once

#include "engine/ui/toggle.h"

#include <vector>

namespace engine
{

class ToggleGroup : public Component
{
    COMPONENT(ToggleGroup)

public:
    bool mayBeAllOff = false; // a tap on the one that is on switches it off

    Toggle* Current() const; // the one that is on
    void SetAllOff();

private:
    friend class Toggle;
    void SwitchOthersOff(const Toggle& on);

    std::vector<Ref<Toggle>> toggles; // those that are shown
};

}

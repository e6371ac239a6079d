// On a text: its number counts up or down to a new one, fast at first.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/text.h"

namespace framework
{

class RollingNumber : public Component
{
    COMPONENT(RollingNumber)

public:
    float duration = 0.9f; // seconds
    bool fromZero = true;  // whenever it is shown

    void RollTo(int number);
    void Jump(int number); // at once
    // At once where the text does not roll.
    static void Write(Text& text, int number);

private:
    void OnEnable() override;
    Routine Roll(int from);

    int target = 0, shown = 0;
};

}

// Shows the whole seconds that the level has run, or has left.
#pragma once

#include "framework/item_display/show_value_animated.h"

namespace framework
{

class TimeRemaining : public ShowValueAnimated
{
    COMPONENT(TimeRemaining)

public:
    enum class CounterModeType { Up, Down };
    CounterModeType CounterMode = CounterModeType::Up;
    int Limit = 0; // seconds: where it begins to count down, or ends counting up
    bool LimitFromLevelTimeTarget = false;

private:
    int GetLatestValue() override;
    void OnStart() override;
};

}

// Beside a MainParker: tells once that the level asks for this goal next. For one that no level asks for, it does so at once.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"

class NextGoal : public Component
{
    COMPONENT(NextGoal)

public:
    Event<> isNext;

private:
    void OnFrame() override;
};

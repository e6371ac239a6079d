#pragma once

#include "engine/core/event.h"
#include "engine/ui/control.h"

namespace engine
{

class Button : public Control
{
    COMPONENT(Button)

public:
    Event<> clicked;

    // As if it were tapped; nothing while it is not interactable.
    void Click();

private:
    void OnPointerClick(const Pointer&) override { Click(); }
};

}

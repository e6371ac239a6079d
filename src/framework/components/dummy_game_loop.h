// Wins or loses the running level at the push of a button, for developers; see the template Debug/DummyGameLoop.
#pragma once

#include "engine/core/component.h"

namespace framework
{

class DummyGameLoop : public Component
{
    COMPONENT(DummyGameLoop)

public:
    void Win();
    void Lose();
};

}

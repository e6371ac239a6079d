// Wins or loses the running level at the push of a button, for developers; see the template Debug/DummyGameLoop.
#pragma once

#include "engine/core/component.h"

namespace framework
{

class DummyGameLoop : public Component
{
    COMPONENT(DummyGameLoop)

public:
    enum class PlacementType { TopRight, TopLeft, BottomRight, BottomLeft };
    PlacementType Placement = PlacementType::BottomRight; // of its two buttons

    void Win();
    void Lose();

private:
    void OnCreate() override;
};

}

// Wheel and pedals on the screen. Driving by keys needs them no more: they fade, and only their keys
// stay, until the player has driven by them for a while. The mouse or a finger brings all of them back.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/ui/group.h"

#include <optional>

class FadingControls : public Component
{
    COMPONENT(FadingControls)

public:
    std::vector<Ref<engine::Group>> controls;
    std::vector<Ref<engine::Group>> keys;      // names of keys
    std::vector<Ref<engine::Group>> driveKeys; // those of what fades
    Ref<engine::Group> wheel;                  // fainter in the view from the seat, where one sees the car's own
    float known = 6;                           // seconds of driving by keys, after which they are
    float faded = 0.25f;                       // opacity

private:
    void OnFrame() override;
    bool IsPointed();

    bool usesKeys = false;
    float share = 0;  // of the way to faded
    float driven = 0; // seconds by keys
    std::optional<engine::Vector2> mouse;
};

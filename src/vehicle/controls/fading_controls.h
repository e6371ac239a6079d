// Wheel and pedals on the screen. Driving by keys needs them no more: they fade, until the mouse or a finger brings them back.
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
    std::vector<Ref<engine::Group>> instead; // shown while they have faded
    std::vector<Ref<engine::Group>> keys;    // names of keys, on what stays
    Ref<engine::Group> wheel;                // fainter in the view from the seat, where one sees the car's own
    float faded = 0.25f;                     // opacity

    static inline bool usesKeys = false; // the player, at last

private:
    void OnFrame() override;
    bool IsPointed();

    float share = 0; // of the way to faded
    std::optional<engine::Vector2> mouse;
};

// The root of an interface: on the screen, over all cameras, or in the world as a sign that can be touched.
//
// On the screen it is at least 1920 x 1080 units large; a window of another shape gets more room in one
// direction, so that nothing is cut off. In the world it has the size that the scene gives it; the object's
// scale says how many metres a unit is (0.01 makes 100 units a metre), and it is read looking along the
// object's forward axis.
#pragma once

#include "engine/render/draw_list.h"
#include "engine/ui/box.h"

#include <memory>

namespace engine
{

class Canvas : public Box
{
    COMPONENT(Canvas)

public:
    enum class Where { Screen, World };

    static constexpr Vector2 Reference{1920, 1080};

    Where where = Where::Screen;
    Vector2 upright{Reference}; // its least size in a window that is higher than wide
    int order = 0;              // higher ones lie above lower ones, on the screen

    // The player's language runs from the right, and with it all screens; never what stands in the world.
    static inline bool readsFromRight = false;

    // Pixels for one unit.
    float ScaleFactor() const;

    // The canvas that an element belongs to; none outside the interface.
    static Canvas* Of(const Object& element);
    // Between an element's own space and the pixels that show it. What the main camera can't see is endlessly far.
    Vector2 ToScreen(const Object& element, Vector2 point) const;
    Vector2 FromScreen(const Object& element, Vector2 pixel) const;
    Rect PlaceIn(const Rect& parent) override;
    bool StartsTurned() const override { return where == Where::Screen && readsFromRight; }

    // For the engine: what it showed in the last frame.
    struct Drawn
    {
        uint64_t fingerprint = 0;
        std::shared_ptr<const DrawList> list;
    } drawn;

private:
    void OnEnable() override;
    void OnDisable() override;
};

}

// Pointer events for scene data and other objects: what fingers do to an element, one event for each pointer hook. It
// listens only to what is wired, so that a drag still reaches the scroll view around it.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/input/pointer.h"

namespace engine
{

class PointerEvents : public Component
{
    COMPONENT(PointerEvents)

public:
    Event<const Pointer&> entered, exited, pressed, released, clicked, dragBegan, dragged, dragEnded;

    bool Listens(Hook hook) const;

private:
    void OnPointerEnter(const Pointer& pointer) override { entered(pointer); }
    void OnPointerExit(const Pointer& pointer) override { exited(pointer); }
    void OnPointerDown(const Pointer& pointer) override { pressed(pointer); }
    void OnPointerUp(const Pointer& pointer) override { released(pointer); }
    void OnPointerClick(const Pointer& pointer) override { clicked(pointer); }
    void OnDragBegin(const Pointer& pointer) override { dragBegan(pointer); }
    void OnDrag(const Pointer& pointer) override { dragged(pointer); }
    void OnDragEnd(const Pointer& pointer) override { dragEnded(pointer); }
};

}

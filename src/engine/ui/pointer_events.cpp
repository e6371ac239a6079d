#include "engine/ui/pointer_events.h"

#include "engine/core/field_types.h"

namespace engine
{

SCENE_FIELDS(PointerEvents, entered, exited, pressed, released, clicked, dragBegan, dragged, dragEnded)

bool PointerEvents::Listens(Hook hook) const
{
    auto heard = [](const auto&... events) { return (... || (!events.wires.empty() || events.HasHandlers())); };
    switch (hook)
    {
    case Hook::OnPointerEnter:
    case Hook::OnPointerExit: return heard(entered, exited);
    case Hook::OnPointerDown:
    case Hook::OnPointerUp: return heard(pressed, released);
    case Hook::OnPointerClick: return heard(clicked);
    default: return heard(dragBegan, dragged, dragEnded);
    }
}

}

/*
 * A graphic takes its reading direction from the Box that GetInParents finds; without one it is
 * not turned.
 */
#include "engine/ui/graphic.h"

#include "engine/core/field_types.h"
#include "engine/ui/box.h"
#include "engine/ui/mask.h"

namespace engine
{

SCENE_FIELDS(DrawEffect)
SCENE_FIELDS(Graphic, color, catchesPointer)
SCENE_OPERATIONS(Graphic, SetOpacity)
SCENE_FIELDS(Mask, softness)

bool Graphic::IsTurned() const
{
    const Box* box = Owner().GetInParents<Box>();
    return box && box->IsTurned();
}

}

/*
 * SetShown goes to full or no opacity, whatever it was before, and hidden branches stop catching
 * fingers.
 */
#include "engine/ui/group.h"

#include "engine/core/field_types.h"

namespace engine
{

SCENE_FIELDS(Group, opacity, interactable, blocksPointer, ignoresParents)
SCENE_OPERATIONS(Group, SetOpacity, SetInteractable, SetBlocksPointer, SetShown)

void Group::SetShown(bool shown)
{
    opacity = shown ? 1 : 0;
    interactable = blocksPointer = shown;
}

}

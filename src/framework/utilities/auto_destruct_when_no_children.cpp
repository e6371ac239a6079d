#include "framework/utilities/auto_destruct_when_no_children.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(AutoDestructWhenNoChildren, OnlyDeactivate)

void AutoDestructWhenNoChildren::OnFrame()
{
    if (!Owner().Children().empty()) return;
    OnlyDeactivate ? Owner().SetActive(false) : Destroy(&Owner());
}

}

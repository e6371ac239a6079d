#include "older/menus/menu_button_animator.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(MenuButtonAnimator, height, width, rect)
SCENE_OPERATIONS(MenuButtonAnimator, SetHeight, Reset)

void MenuButtonAnimator::OnCreate()
{
    if (!rect) rect = Get<Box>();
    if (!rect) return;
    OriginalWidth = rect->Size().x;
    OriginalHeight = rect->Size().y;
}

void MenuButtonAnimator::SetHeight() const
{
    if (rect) rect->Resize({rect->Size().x, height});
}

void MenuButtonAnimator::Reset() const
{
    if (rect) rect->Resize({OriginalWidth, OriginalHeight});
}

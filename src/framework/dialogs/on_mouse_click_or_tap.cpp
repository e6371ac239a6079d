#include "framework/dialogs/on_mouse_click_or_tap.h"

#include "engine/core/field_types.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_manager.h"

namespace framework
{

SCENE_FIELDS(OnMouseClickOrTap, BlockingGameObjects)

void OnMouseClickOrTap::OnFrame()
{
    auto& touches = input::Touches();
    if (touches.empty() || touches[0].phase != input::Phase::Began) return;
    if (IsListening() && !IsBlocked(touches[0].position)) RunMethod();
}

bool OnMouseClickOrTap::IsListening() const { return DialogManager::Count() == 0; }

bool OnMouseClickOrTap::IsBlocked(Vector2 pixel) const
{
    if (BlockingGameObjects.empty()) return false;
    return std::ranges::any_of(ui::ObjectsAt(pixel), [&](const Object* hit) {
        return std::ranges::find(BlockingGameObjects, hit) != BlockingGameObjects.end();
    });
}

}

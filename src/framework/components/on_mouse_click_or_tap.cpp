#include "framework/components/on_mouse_click_or_tap.h"

#include "engine/core/field_types.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_manager.h"

namespace framework
{

SCENE_FIELDS(OnMouseClickOrTap, BlockingGameObjects)

void OnMouseClickOrTap::OnFrame()
{
    auto& touches = engine::input::Touches();
    if (touches.empty() || touches[0].phase != engine::input::Phase::Began) return;
    if (IsListening() && !IsBlocked(touches[0].position)) RunMethod();
}

bool OnMouseClickOrTap::IsListening() const { return DialogManager::Count() == 0; }

bool OnMouseClickOrTap::IsBlocked(engine::Vector2 pixel) const
{
    if (BlockingGameObjects.empty()) return false;
    return std::ranges::any_of(engine::ui::ObjectsAt(pixel), [&](const engine::Object* hit) {
        return std::ranges::find(BlockingGameObjects, hit) != BlockingGameObjects.end();
    });
}

}

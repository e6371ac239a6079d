#include "engine/ui/key_binding.h"

#include "engine/core/field_types.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"

namespace engine
{

SCENE_FIELDS(KeyBinding, keys, isPedal)

void KeyBinding::OnFrame()
{
    if (!held.empty())
    {
        if (!input::IsKeyDown(held)) OnDisable();
        return;
    }
    if (ui::IsWriting()) return;
    for (const std::string& key : keys)
        if (input::WasKeyPressed(key) || (isPedal && input::IsKeyDown(key)))
            if (auto point = ui::FreePointOf(Owner()))
            {
                held = key;
                finger = ui::Touch(*point);
                return;
            }
}

void KeyBinding::OnDisable()
{
    if (!held.empty()) ui::Release(finger);
    held.clear();
}

}

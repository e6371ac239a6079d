#include "engine/ui/key_binding.h"

#include "engine/core/field_types.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointers.h"

namespace engine
{

SCENE_FIELDS(KeyBinding, keys, isPedal)

void KeyBinding::OnFrame()
{
    if (!held.empty())
    {
        // A window that has just changed its size has the element elsewhere: a pedal is pressed once more.
        if (!input::IsKeyDown(held) || !ui::HasPressed(finger, Owner())) OnDisable();
        return;
    }
    if (ui::IsWriting()) return;
    // These lead on from many screens: one press must not do so twice.
    auto leadsOn = [](const std::string& key) { return key == "Return" || key == "Space" || key == "Escape"; };
    for (const std::string& key : keys)
        if ((input::WasKeyPressed(key) && (!leadsOn(key) || ui::HasSettled(Owner()))) ||
            (isPedal && input::IsKeyDown(key)))
            if (auto point = ui::FreePointOf(Owner()))
            {
                held = key;
                finger = ui::Touch(*point, true);
                return;
            }
}

void KeyBinding::OnDisable()
{
    if (!held.empty()) ui::Release(finger);
    held.clear();
}

}

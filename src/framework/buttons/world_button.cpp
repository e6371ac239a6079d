#include "framework/buttons/world_button.h"

namespace framework
{

void WorldButton::ClickUnlocked()
{
    if (const auto& levels = GetGameItem<World>()->Levels) GameManager::Instance()->Levels = levels;
    GameItemButton::ClickUnlocked();
}

}

#include "framework/components/dummy_game_loop.h"

#include "framework/items/level_manager.h"

namespace framework
{

SCENE_OPERATIONS(DummyGameLoop, Win, Lose)

void DummyGameLoop::Win()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(true);
}

void DummyGameLoop::Lose()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(false);
}

}

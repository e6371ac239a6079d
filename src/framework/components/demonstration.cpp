#include "framework/components/demonstration.h"

#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/input/input.h"
#include "framework/game/game_manager.h"
#include "framework/items/level.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(Movement)
SCENE_FIELDS(SpawnCoins, CoinsPrefab)

void Movement::OnFrame()
{
    constexpr float Step = 0.1f; // metres in a frame
    constexpr std::pair<const char*, Vector3> Ways[] = {
        {"Right", {Step, 0, 0}}, {"Left", {-Step, 0, 0}}, {"Up", {0, Step, 0}}, {"Down", {0, -Step, 0}}};
    if (!LevelManager::IsActive() || !LevelManager::Instance()->IsLevelRunning()) return;
    for (auto& [key, way] : Ways)
        if (input::IsKeyDown(key)) return Owner().SetPosition(Owner().Position() + way);
}

void SpawnCoins::OnStart()
{
    constexpr float Margin = 2; // metres
    GameManager* game = GameManager::Instance();
    const Level* level = SelectedOf<Level>();
    if (!game || !level || !CoinsPrefab) return;
    game->SetDisplayProperties(); // this scene has a camera of its own
    const Vector3 low = game->WorldBottomLeftPositionXYPlane + Margin,
                  high = game->WorldTopRightPositionXYPlane - Margin;
    for (int i = 0; i < static_cast<int>(level->Star3Target); ++i)
        Instantiate(*CoinsPrefab, {random::Float(low.x, high.x), random::Float(low.y, high.y), 0},
                    CoinsPrefab->Rotation(), &Owner());
}

}

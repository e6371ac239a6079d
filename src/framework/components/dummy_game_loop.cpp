#include "framework/components/dummy_game_loop.h"

#include "engine/core/field_types.h"
#include "engine/ui/box.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(DummyGameLoop, Placement)
SCENE_OPERATIONS(DummyGameLoop, Win, Lose)

// The template has them in the lower right corner.
void DummyGameLoop::OnCreate()
{
    const bool isLeft = Placement == PlacementType::TopLeft || Placement == PlacementType::BottomLeft;
    const bool isUpper = Placement == PlacementType::TopLeft || Placement == PlacementType::TopRight;
    for (const Object* child : Owner().Children())
        if (Box* box = child->Get<Box>())
        {
            box->anchors = *Anchors::Named(EnumName(Placement));
            if (isLeft) box->position.x = -box->position.x;
            if (isUpper) box->position.y = -box->position.y;
        }
}

void DummyGameLoop::Win()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(true);
}

void DummyGameLoop::Lose()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(false);
}

}

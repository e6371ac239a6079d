#include "framework/components/game_object_to_game_object_animation.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(GameObjectToGameObjectAnimation, AnimationMode, TransitionOrder)

void GameObjectToGameObjectAnimation::SwapImmediately(Object* from, Object* to)
{
    if (from) from->SetActive(false);
    if (to) to->SetActive(true);
}

}
